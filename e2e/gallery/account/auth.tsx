/*
 * Shows the sign-in panel with no server behind it: the address sets the busy and error states,
 * and a timer stands in for sending a code.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { AuthPanel } from "@/features/account/signIn/AuthPanel";

const nothing = () => undefined;

/** The sign-in screen: `?busy=1` while it works, `?error=…` after a refusal. */
export default function Auth() {
  // Any non-empty `busy` counts, so `?busy=0` also shows the busy state.
  const { busy, error = "" } = useLocalSearchParams<{ busy?: string; error?: string }>();
  const [sending, setSending] = useState(false);
  const sendCode = async () => {
    setSending(true);
    await new Promise((resolve) => setTimeout(resolve, 300));
    setSending(false);
    // A time in milliseconds, 60 seconds after the 300 ms wait ends.
    return Date.now() + 60_000;
  };
  return (
    <AuthPanel
      bootstrapping={false}
      authenticating={Boolean(busy)}
      sendingRegistrationCode={sending}
      error={error}
      onLogin={nothing}
      onSendRegistrationEmailCode={sendCode}
      onSendRegistrationPhoneCode={sendCode}
      onRegisterWithEmail={nothing}
      onRegisterWithPhone={nothing}
    />
  );
}
