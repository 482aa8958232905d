/*
 * Checks that a slow save can't call `onClose` again after the user has left the editor.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Image } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { changeLanguage } from "@/core/i18n";
import { ThemeProvider } from "@/slots/theme";
import { BeingAvatarEditor } from "./BeingAvatarEditor";

const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };

test("an editor closed while its result is stored closes nothing that has come after it", async () => {
  await changeLanguage("en");
  // The mock never calls back, so no size arrives through it. "Remove" works all the same, as it
  // needs no measured image.
  jest.spyOn(Image, "getSize").mockImplementation(() => undefined);
  const onClose = jest.fn();
  // Takes the resolver of the promise from `onConfirm`, so the test decides when storing ends.
  let store = () => {};
  const editor = (visible: boolean) => (
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider>
        <BeingAvatarEditor
          presentation="screen"
          target="user"
          visible={visible}
          initialImageUri="file:///me.jpg"
          onClose={onClose}
          onConfirm={() => new Promise<void>((resolve) => (store = resolve))}
        />
      </ThemeProvider>
    </SafeAreaProvider>
  );
  await render(editor(true));
  await fireEvent.press(screen.getByRole("button", { name: "Remove" }));
  await fireEvent.press(screen.getByRole("button", { name: "Close" }));
  // As a whole screen, the hidden editor is unmounted while its promise is still open.
  await screen.rerender(editor(false));
  await act(async () => store());
  // The one call is from pressing "Close".
  expect(onClose).toHaveBeenCalledTimes(1);
});
