import { useState } from "react";

export type AuthMode = "login" | "register";

/** Which form shows, its open region list, and the one error under its fields: the device's own before the server's. */
export function useAuthPanelUX(serverError: string) {
  const [mode, setMode] = useState<AuthMode>("login");
  const [localError, setLocalError] = useState("");
  const [loginPhoneRegionOpen, setLoginPhoneRegionOpen] = useState(false);
  const [registrationPhoneRegionOpen, setRegistrationPhoneRegionOpen] = useState(false);
  // What the server refused in one form says nothing about the other.
  const [refused, setRefused] = useState({ error: serverError, mode });
  if (refused.error !== serverError) setRefused({ error: serverError, mode });
  return {
    mode,
    localError,
    visibleError: localError || (refused.mode === mode ? refused.error : ""),
    setLocalError,
    selectMode(next: AuthMode) {
      setMode(next);
      setLocalError("");
      setLoginPhoneRegionOpen(false);
      setRegistrationPhoneRegionOpen(false);
    },
    loginPhoneRegionOpen,
    setLoginPhoneRegionOpen,
    registrationPhoneRegionOpen,
    setRegistrationPhoneRegionOpen,
  };
}
