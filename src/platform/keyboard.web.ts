export * from "./keyboard.scripted";
