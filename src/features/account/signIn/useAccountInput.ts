import { useState } from "react";
import { buildE164Phone, phoneRegionOptions, type AccountKind } from "./accountRules";

/**
 * The account as typed: a phone number with its calling code, or an e-mail address. Each is kept while the other one
 * shows.
 */
export function useAccountInput() {
  const [kind, setKind] = useState<AccountKind>("phone");
  const [email, setEmail] = useState("");
  const [phone, setPhone] = useState("");
  const [phoneCallingCode, setPhoneCallingCode] = useState<string>(phoneRegionOptions[0].callingCode);
  return {
    /** The state that the form passes on to its fields. */
    fields: { kind, email, setEmail, phone, setPhone, phoneCallingCode, setPhoneCallingCode },
    setKind,
    /** What was typed for the kind in use. */
    typed: (kind === "email" ? email : phone).trim(),
    fullPhone: buildE164Phone(phoneCallingCode, phone),
  };
}
