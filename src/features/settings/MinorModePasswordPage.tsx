import { useRouter } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";
import {
  IconBadge,
  PrimaryButton,
  ProductHeader,
  ProductPage,
  ProductText,
  ProductTextField,
  useGoBack,
} from "@/ui/kit";

const PASSWORD_LENGTH = 4;

/** Turns minor mode on or off. The first password is typed twice; afterwards the server compares. */
export function MinorModePasswordPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const navigation = useAppNavigation();
  const goBack = useGoBack("/settings/minor-mode");
  // Stays as it was when the page was opened: otherwise a second press after a lost answer would undo the first.
  const [{ on, isSetup }] = useState(() => {
    const { me } = useAppStore.getState();
    return { on: me?.minorModeEnabled ?? false, isSetup: !me?.minorModePasswordConfigured };
  });
  const submitting = useAppStore((state) => state.minorModeSubmitting);
  const { enableMinorMode, disableMinorMode } = useAppStore.getState();
  const [error, setError] = useState("");
  const isMounted = useIsMounted();
  const [step, setStep] = useState<"password" | "confirm">("password");
  const [password, setPassword] = useState("");
  const [confirmation, setConfirmation] = useState("");
  const confirming = isSetup && step === "confirm";
  const choosing = isSetup && !confirming;
  const shown = confirming ? confirmation : password;

  const refuse = (key: string) => setError(t(key));

  function type(text: string) {
    const digits = text.replace(/[^0-9]/g, "").slice(0, PASSWORD_LENGTH);
    if (confirming) setConfirmation(digits);
    else setPassword(digits);
    setError("");
  }

  async function submit() {
    if (confirming && confirmation !== password) return refuse("settings.minorModePasswordMismatch");
    if (password.length !== PASSWORD_LENGTH) return refuse("settings.minorModePasswordFormat");
    if (choosing) return setStep("confirm");
    const switched = await (on ? disableMinorMode : enableMinorMode)(password, setError);
    if (!switched) return;
    setPassword("");
    setConfirmation("");
    if (!on) navigation.goTo({ kind: "chat_list" });
    // If the user has already left this page, don't navigate.
    else if (isMounted()) router.dismissTo("/settings");
  }

  const title = t(confirming ? "settings.minorModePasswordConfirmTitle" : "settings.minorModePasswordTitle");
  const verifyIntro = on ? "VerifyDisableIntro" : "VerifyEnableIntro";
  const intro = choosing ? "EnableIntro" : confirming ? "ConfirmIntro" : verifyIntro;
  const switchLabel = t(on ? "settings.disableMinorMode" : "settings.enableMinorMode");
  const switchingLabel = t(on ? "settings.minorModePasswordDisabling" : "settings.minorModePasswordEnabling");
  const idleLabel = choosing ? t("settings.minorModePasswordContinue") : switchLabel;

  return (
    <ProductPage scroll contentClassName="grow pb-6">
      <ProductHeader title={title} onBack={goBack} />
      <View className="w-full max-w-[420px] self-center px-5 pt-6">
        <View className="mb-8 items-center">
          <IconBadge name="lock" size={76} />
          <ProductText role="heading" className="mt-5 text-center" style={{ fontSize: 22, lineHeight: 30 }}>
            {title}
          </ProductText>
          <ProductText tone="secondary" className="mt-1.5 max-w-[300px] text-center">
            {t(`settings.minorModePassword${intro}`)}
          </ProductText>
        </View>
        <ProductTextField
          autoFocus
          label={t("settings.minorModePasswordLabel")}
          hint={choosing ? t("settings.minorModePasswordEffects") : undefined}
          error={error || undefined}
          placeholder={t("settings.minorModePasswordPlaceholder")}
          value={shown}
          onChangeText={type}
          onSubmitEditing={() => void submit()}
          // Keeps the keyboard open for the next step.
          submitBehavior="submit"
          keyboardType="number-pad"
          secureTextEntry
          autoComplete="off"
          style={{ textAlign: "center" }}
        />
        <View className="mt-6">
          <PrimaryButton
            label={submitting ? switchingLabel : idleLabel}
            busy={submitting}
            disabled={submitting || shown.length !== PASSWORD_LENGTH}
            onPress={() => void submit()}
          />
        </View>
      </View>
    </ProductPage>
  );
}
