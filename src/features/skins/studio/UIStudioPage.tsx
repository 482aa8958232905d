/*
 * Lets a developer of skins connect a studio to the app, either the hosted one or one at a typed
 * address. The connection itself lives outside the page in a shared studio object, whose snapshot
 * the page subscribes to; only the inputs and the messages about attempts are local state. Leaving
 * the page therefore discards the typed address and token, but nothing here ends the connection.
 */
import { useRouter } from "expo-router";
import { useState, useSyncExternalStore } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { pauseHostedStudio, refreshHostedStudio, studio } from "@/skins/studio/appStudio";
import { canRenderPreview } from "@/slots/runtime";
import { uiRuntime } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import {
  PrimaryButton,
  ProductHeader,
  ProductPage,
  ProductText,
  ScrollArea,
  TextInput,
  useGoBack,
  type TextInputProps,
} from "@/ui/kit";

/** For developers of skins: connects a studio that edits the look of the whole app. */
export function UIStudioPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/settings");
  const isMounted = useIsMounted();
  // The phase also picks the status text by its name, so each phase needs a translation under
  // "uiStudio.".
  const { phase, clientId, error } = useSyncExternalStore(studio.subscribe, studio.getSnapshot);
  const [address, setAddress] = useState("");
  const [token, setToken] = useState("");
  const [hasFailed, setFailed] = useState(false);
  const [hostedMessage, setHostedMessage] = useState("");
  const [isAsking, setAsking] = useState(false);

  async function connectHosted(): Promise<void> {
    setAsking(true);
    setHostedMessage("");
    // Both outcomes become a text key, so this never rejects: a studio that was found gives no
    // message, none found gives "uiStudio.hostedEmpty", and a failed request gives
    // "uiStudio.hostedError".
    const message = await refreshHostedStudio(true).then(
      (isThere) => (isThere ? "" : "uiStudio.hostedEmpty"),
      () => "uiStudio.hostedError",
    );
    // The answer may arrive after the user has left, when there is no page left to update.
    if (!isMounted()) return;
    setHostedMessage(message);
    setAsking(false);
  }

  function connect(): void {
    setFailed(false);
    // Comes before the new connection, since this is the same call that the disconnect button
    // makes; afterwards it would act on the connection just begun.
    pauseHostedStudio();
    try {
      studio.connect(address.trim(), token);
    } catch {
      // Catches only what connect throws at once. Later failures arrive as the snapshot's error,
      // and both show the same text.
      setFailed(true);
    }
  }

  return (
    <ProductPage>
      <ProductHeader title={t("uiStudio.title")} onBack={goBack} />
      <ScrollArea keyboardShouldPersistTaps="handled" contentContainerStyle={{ padding: 20, gap: 16 }}>
        <ProductText tone="secondary">{t("uiStudio.description")}</ProductText>
        <ProductText tone="secondary">{t("uiStudio.captureDevelopmentOnly")}</ProductText>
        {!canRenderPreview() && <ProductText tone="secondary">{t("uiStudio.captureUpdateRequired")}</ProductText>}
        <PrimaryButton
          label={t("uiStudio.openPreview")}
          onPress={() => router.navigate("/settings/ui-studio-preview")}
        />
        <PrimaryButton label={t("uiStudio.connectHosted")} disabled={isAsking} onPress={() => void connectHosted()} />
        {hostedMessage !== "" && <ProductText tone="secondary">{t(hostedMessage)}</ProductText>}
        <ProductText role="heading">{t("uiStudio.manualConnection")}</ProductText>
        <Field
          label={t("uiStudio.address")}
          value={address}
          onChangeText={setAddress}
          placeholder={t("uiStudio.addressPlaceholder")}
        />
        <Field label={t("uiStudio.token")} value={token} onChangeText={setToken} secureTextEntry />
        <ProductText tone="secondary">{t(`uiStudio.${phase}`) + (clientId && ` · ${clientId}`)}</ProductText>
        {(hasFailed || error !== "") && <ProductText tone="danger">{t("uiStudio.connectionError")}</ProductText>}
        <PrimaryButton
          label={t("uiStudio.connect")}
          disabled={!address.trim() || !token.trim() || phase === "connecting"}
          onPress={connect}
        />
        <TextButton label={t("uiStudio.disconnect")} tone="ink" onPress={pauseHostedStudio} />
        <TextButton
          label={t("uiStudio.reset")}
          tone="accent"
          onPress={() => {
            // Pauses the studio first and then resets the look, the reverse of which would leave
            // the studio active during the reset.
            pauseHostedStudio();
            uiRuntime.reset();
          }}
        />
      </ScrollArea>
    </ProductPage>
  );
}

/**
 * The order of the props decides who wins: callers can override the defaults before the spread,
 * such as autoCapitalize, but not the style after it. The label is both shown and read out by
 * screen readers.
 */
function Field({ label, ...input }: TextInputProps & { label: string }) {
  const { colors } = useTheme();
  return (
    <View style={{ gap: 8 }}>
      <ProductText role="label">{label}</ProductText>
      <TextInput
        accessibilityLabel={label}
        autoCapitalize="none"
        autoCorrect={false}
        placeholderTextColor={colors.muted}
        {...input}
        style={{ borderWidth: 1, borderColor: colors.border, borderRadius: 12, padding: 12, color: colors.ink }}
      />
    </View>
  );
}

type TextButtonProps = { label: string; tone: "ink" | "accent"; onPress: () => void };

function TextButton({ label, tone, onPress }: TextButtonProps) {
  return (
    <Pressable accessibilityRole="button" onPress={onPress} className="min-h-11 justify-center active:opacity-65">
      <ProductText role="label" tone={tone} className="text-center">
        {label}
      </ProductText>
    </Pressable>
  );
}
