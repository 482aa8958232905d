// Gestures start by reaching for the phone's UI thread, which no test has.
jest.mock("react-native-gesture-handler/lib/module/handlers/gestures/installUIRuntimeBindings", () => ({
  installUIRuntimeBindings: () => undefined,
}));
