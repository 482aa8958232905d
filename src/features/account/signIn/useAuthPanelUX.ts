import { useState } from "react";

export type AuthMode = "login" | "register";

/**
 * Which form shows, whether its region list is open, and the error under its fields. Errors found on the device come
 * before the server's.
 */
export function useAuthPanelUX(serverError: string) {
  const [mode, setMode] = useState<AuthMode>("login");
  const [localError, setLocalError] = useState("");
  const [loginPhoneRegionOpen, setLoginPhoneRegionOpen] = useState(false);
  const [registrationPhoneRegionOpen, setRegistrationPhoneRegionOpen] = useState(false);
  // The server's error belongs to the form that was sent: it is hidden in the other one.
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
