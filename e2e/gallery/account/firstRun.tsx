/*
 * Picks one part of the first-run flow from the `step` query parameter and renders it with stubbed
 * callbacks. `letter` and `all` return early with a component of their own; any other value, even
 * a misspelt one, falls through to the profile form. The name and the time zone live in this
 * page's state, so the form and the sheet show the same zone.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { FEATURED_TIME_ZONES } from "@/core/timeZones/timeZoneLabels";
import { ProfileStep } from "@/features/account/firstRun/ProfileStep";
import { WelcomeLetterStep } from "@/features/account/firstRun/WelcomeLetterStep";
import { UsernameInitPanel } from "@/features/account/UsernameInitPanel";
import { TimeZoneSheet } from "@/ui/pickers/timeZones/TimeZoneSheet";

const nothing = () => undefined;

/** What a new user sees: `?step=letter|profile|zones`, or `?step=all` for the whole way. */
export default function FirstRun() {
  const { step = "profile" } = useLocalSearchParams<{ step?: string }>();
  const [name, setName] = useState("");
  const [timeZone, setTimeZone] = useState("Asia/Shanghai");
  if (step === "letter") return <WelcomeLetterStep onContinue={nothing} />;
  if (step === "all") {
    // The submit handler resolves to true whatever is entered, so the panel is told of success
    // without a request.
    return <UsernameInitPanel userId="1" loading={false} legacyNoDataNotice onSubmit={async () => true} />;
  }
  // The sheet stays mounted and `step=zones` alone makes it visible: opening and closing are
  // stubs, so neither callback can change that. A zone picked in the sheet still shows up in the
  // form behind it.
  return (
    <>
      <ProfileStep
        loading={false}
        preferredName={name}
        timeZone={timeZone}
        onPreferredNameChange={setName}
        onOpenTimeZone={nothing}
        onContinue={nothing}
      />
      <TimeZoneSheet
        visible={step === "zones"}
        selected={timeZone}
        options={FEATURED_TIME_ZONES}
        onSelect={setTimeZone}
        onClose={nothing}
      />
    </>
  );
}
