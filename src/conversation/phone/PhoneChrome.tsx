import { useRouter } from "expo-router";
import { useEffect, useMemo, type ReactNode } from "react";
import { BeingChatBackground, useBeingSurface } from "@/conversation/background";
import { ChatHeader } from "@/conversation/header/ChatHeader";
import { isAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import { queueChatResumeSnapshot } from "@/data/chatResume";
import type { BeingIdentity } from "@/data/projections/chats";
import { useAppStore } from "@/session/store";
import { PageCapabilitiesContext, Presentation } from "@/slots/seam";
import { PageFooter, useGoBack } from "@/ui/kit";
import { ChatSurfaceProvider } from "@/ui/surface";
import { PhoneBeingAvatar } from "./PhoneBeingAvatar";
import { PhonePageFrame } from "./PhonePageFrame";
import { PhoneTabBar, type PhoneTab } from "./PhoneTabBar";

type ListChromeProps = {
  title: string;
  /** At the header's end. */
  right?: ReactNode;
  activeTab?: PhoneTab;
  children: ReactNode;
};

/** The frame of the phone's pages with tabs. */
export function PhoneChrome({ title, right, activeTab = "chat", children }: ListChromeProps) {
  useResumeHere();
  return (
    <PhonePageFrame
      header={<Presentation name="PhoneHeader" data={{ title, accessory: right }} />}
      tabs={
        <PageFooter plain>
          <PhoneTabBar activeTab={activeTab} />
        </PageFooter>
      }
    >
      {children}
    </PhonePageFrame>
  );
}

type ConversationChromeProps = {
  being: BeingIdentity | null;
  /** Empty if the being has no model. */
  modelName: string;
  right?: ReactNode;
  /** Takes the place of the being's name. */
  identityContent?: ReactNode;
  children: ReactNode;
};

/** The frame of a being's conversation, with its background behind. */
export function PhoneConversationChrome(props: ConversationChromeProps) {
  const { being, right, identityContent, children } = props;
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/phone");
  const surface = useBeingSurface(being);
  useResumeHere();

  const beingId = being && !isAssistant(being) ? being.beingId : undefined;
  const modelName = props.modelName || t("chat.modelNotSet");
  const capabilities = useMemo(() => {
    if (!beingId) return {};
    const chooseModel = () => router.navigate({ pathname: "/models", params: { beingId } });
    return {
      model: { name: modelName, select: { label: t("chat.changeModel", { name: modelName }), onPress: chooseModel } },
    };
  }, [beingId, modelName, router, t]);

  return (
    <PageCapabilitiesContext.Provider value={capabilities}>
      <ChatSurfaceProvider {...surface}>
        <PhonePageFrame
          background={
            being && (
              <BeingChatBackground
                freezeOnKeyboard
                retryInset={66}
                beingId={being.beingId}
                backgroundRef={being.chatBackgroundRef}
                focalX={being.chatBackgroundFocalX}
                focalY={being.chatBackgroundFocalY}
                zoom={being.chatBackgroundZoom}
              />
            )
          }
          header={
            <ChatHeader
              uiEditable
              being={being}
              avatar={<PhoneBeingAvatar being={being} size={30} shape="circle" static />}
              modelName={beingId ? modelName : ""}
              leftIcon="chevron-left"
              leftAccessibilityLabel={t("phone.backToContacts")}
              onLeftPress={goBack}
              rightAccessory={right}
              identityContent={identityContent}
              onBeingPress={
                beingId
                  ? () => router.navigate({ pathname: "/beings/[beingId]", params: { beingId, source: "phone" } })
                  : undefined
              }
              onModelPress={capabilities.model?.select.onPress}
            />
          }
        >
          {children}
        </PhonePageFrame>
      </ChatSurfaceProvider>
    </PageCapabilitiesContext.Provider>
  );
}

/** Remembers that the user is on the phone, so that the app opens there after a restart. */
function useResumeHere(): void {
  const userId = useAppStore((state) => state.userId);
  useEffect(() => {
    if (userId) queueChatResumeSnapshot({ version: 2, userId, target: { kind: "phone" } });
  }, [userId]);
}
