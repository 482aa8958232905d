import { useRouter } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { tellFailure } from "@/core/feedback/tellFailure";
import { useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import type { CompanionClient } from "@/core/rpc/client";
import { isUnanswered } from "@/core/rpc/failureTexts";
import type { OstrelBridgeMutationResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useClientSettings } from "@/core/settings/clientSettings";
import { parseRecord, textOf } from "@/core/shared/json";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { useLocalBeingIdentities } from "@/data/projections/chats";
import { storedBeing } from "@/data/queries/beings";
import { dismissKeyboard } from "@/platform/keyboard";
import { askServer } from "@/session/server/askServer";
import { catchUp, reachRevision } from "@/session/server/saving";
import {
  ChoiceChip,
  PrimaryButton,
  ProductButton,
  ProductHeader,
  ProductPage,
  ProductText,
  ProductTextField,
  useGoBack,
} from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { BridgeHistory } from "./BridgeHistory";
import { BridgeLog } from "./BridgeLog";
import { terminalName, useOffersPrompts, type Terminal } from "./terminal";

/** Pairs a being with a coding agent's terminal, and shows what the two tell each other. */
export function OstrelBridgePage() {
  const beingId = useParameter("being_id");
  return <OstrelBridge key={beingId} beingId={beingId} />;
}

function OstrelBridge({ beingId }: { beingId: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack({ pathname: "/phone/chat", params: { being_id: beingId } });
  const being = useLocalBeingIdentities().find((one) => one.beingId === beingId);
  const hasHistory = useClientSettings(({ values }) => values.ostrelBridgeHistoryEnabled === true);
  const offersPrompts = useOffersPrompts();
  const [isHistoryChosen, setHistoryChosen] = useState(false);
  const [earlier, setEarlier] = useState<Terminal>();
  const showsHistory = hasHistory && isHistoryChosen;
  const current = readConnection(being?.ostrelBridge);
  const choose = (history: boolean) => {
    setHistoryChosen(history);
    setEarlier(undefined);
  };
  const settings = { onPress: () => router.navigate("/phone/chat/ostrel-bridge-settings") };
  return (
    <ProductPage>
      <ProductHeader
        title={t("phone.bridge.title")}
        onBack={goBack}
        right={
          offersPrompts && (
            <ProductButton label={t("phone.bridge.settings")} variant="ghost" accent compact action={settings} />
          )
        }
      />
      <View className="w-full max-w-[640px] flex-1 self-center px-5">
        <ProductText role="heading" numberOfLines={1} className="pt-2">
          {beingNameOf(being)}
        </ProductText>
        <View className="flex-row gap-2 py-3">
          <ChoiceChip label={t("phone.bridge.current")} selected={!showsHistory} onPress={() => choose(false)} />
          {hasHistory && (
            <ChoiceChip label={t("phone.bridge.history")} selected={showsHistory} onPress={() => choose(true)} />
          )}
        </View>
        {!showsHistory ? (
          <>
            <CurrentConnection beingId={beingId} connection={current} />
            {current && <BridgeLog beingId={beingId} connectionId={current.id} signal={current.updatedAt} />}
          </>
        ) : earlier ? (
          <>
            <View className="items-start gap-2 pb-2">
              <ProductButton
                label={t("phone.bridge.backToHistory")}
                variant="secondary"
                compact
                action={{ onPress: () => setEarlier(undefined) }}
              />
              <ProductText role="label">{terminalName(earlier)}</ProductText>
            </View>
            <BridgeLog beingId={beingId} connectionId={earlier.id} />
          </>
        ) : (
          <BridgeHistory beingId={beingId} onChoose={setEarlier} />
        )}
      </View>
    </ProductPage>
  );
}

/** Reads the being's stored connection. A text that can't be parsed counts as no connection. */
function readConnection(stored = "") {
  const record = parseRecord(stored);
  const id = textOf(record?.id);
  if (!record || !id) return undefined;
  return {
    id,
    agentName: textOf(record.agentName),
    terminalLabel: textOf(record.terminalLabel),
    status: textOf(record.status),
    updatedAt: String(record.updatedAt),
  };
}

type CurrentConnectionProps = { beingId: string; connection: ReturnType<typeof readConnection> };

function CurrentConnection({ beingId, connection }: CurrentConnectionProps) {
  const { t } = useTranslation();
  const canPair = useClientSettings(({ values }) => values.ostrelBridgeEnabled === true);
  const [code, setCode] = useState("");
  const { busy, change } = useConnectionChange(beingId, () => setCode(""));
  if (connection) {
    const { id: connectionId, status } = connection;
    const disconnect = () => void change((client) => client.disconnectOstrelBridge({ beingId, connectionId }));
    return (
      <View className="items-start gap-2 pb-4">
        <ProductText role="label">{terminalName(connection)}</ProductText>
        <ProductText role="caption" tone="secondary">
          {t(STATUS_TEXTS[status] ?? "phone.bridge.connected")}
        </ProductText>
        <ProductButton
          label={t("phone.bridge.disconnect")}
          variant="secondary"
          compact
          action={{ disabled: busy, onPress: disconnect }}
        />
      </View>
    );
  }
  const pairingCode = code.trim();
  const connect = () => {
    dismissKeyboard();
    void change((client) => client.connectOstrelBridge({ beingId, pairingCode }));
  };
  return (
    <View className="gap-4 pb-4">
      <ProductText tone="secondary">{t("phone.bridge.disconnected")}</ProductText>
      {canPair ? (
        <>
          <ProductText tone="secondary">{t("phone.bridge.howToConnect")}</ProductText>
          <ProductTextField
            label={t("phone.bridge.code")}
            placeholder={t("phone.bridge.code")}
            value={code}
            onChangeText={setCode}
            autoCapitalize="none"
            autoCorrect={false}
          />
          <PrimaryButton label={t("phone.bridge.connect")} disabled={busy || !pairingCode} onPress={connect} />
        </>
      ) : (
        <ProductText tone="muted">{t("phone.bridge.unavailable")}</ProductText>
      )}
    </View>
  );
}

const STATUS_TEXTS: Record<string, string> = {
  connected: "phone.bridge.connected",
  waiting: "phone.bridge.waiting",
  offline: "phone.bridge.offline",
};

type Change = (client: CompanionClient) => Promise<OstrelBridgeMutationResponse>;

const storedConnectionId = async (beingId: string) => readConnection((await storedBeing(beingId))?.ostrelBridge)?.id;

/**
 * Connects or disconnects, one change at a time. Once the server has accepted a change, it counts as done, even if the
 * sync fails: the pairing code can't be used twice.
 */
function useConnectionChange(beingId: string, onDone: () => void) {
  const [busy, run] = useOneAtATime();
  async function send(change: Change): Promise<void> {
    const before = await storedConnectionId(beingId);
    const answer = await askServer(change);
    if (answer.kind === "answered") {
      // What fails here comes with the next sync.
      await reachRevision(answer.data.requiredRevision).catch(() => undefined);
      onDone();
    }
    if (answer.kind === "failed") {
      // The server may have made the change although its answer got lost: the being's synced record shows that.
      if (isUnanswered(answer.failure)) await catchUp();
      if ((await storedConnectionId(beingId)) !== before) onDone();
      else tellFailure(answer.failure, "phone.bridge.failed");
    }
  }
  return { busy, change: (change: Change) => run(() => send(change)) };
}
