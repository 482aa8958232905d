import { useState } from "react";
import { buildE164Phone, phoneRegionOptions, type AccountKind } from "./accountRules";

/** The account as a form takes it in: a phone number in two parts or an e-mail address, each kept while the other shows. */
export function useAccountInput() {
  const [kind, setKind] = useState<AccountKind>("phone");
  const [email, setEmail] = useState("");
  const [phone, setPhone] = useState("");
  const [phoneCallingCode, setPhoneCallingCode] = useState<string>(phoneRegionOptions[0].callingCode);
  return {
    /** What the form hands on to be drawn. */
    fields: { kind, email, setEmail, phone, setPhone, phoneCallingCode, setPhoneCallingCode },
    setKind,
    /** What was typed for the kind in use. */
    typed: (kind === "email" ? email : phone).trim(),
    fullPhone: buildE164Phone(phoneCallingCode, phone),
  };
}
