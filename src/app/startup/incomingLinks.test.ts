import { appPathOf } from "./incomingLinks";

test.each([
  ["https://ostrel.example/app", "/"],
  ["https://ostrel.example/app/chat?x=1", "/"],
  ["/app/", "/"],
  ["https://ostrel.example/apple", "https://ostrel.example/apple"],
  ["https://elsewhere.example/app", "https://elsewhere.example/app"],
  ["ostrel://settings", "ostrel://settings"],
  ["https://[", "https://["],
])("%s opens %s", (path, opened) => {
  expect(appPathOf(path, "https://ostrel.example")).toBe(opened);
});
