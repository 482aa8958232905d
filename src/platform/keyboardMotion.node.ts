export * from "./keyboardMotion.scripted";
