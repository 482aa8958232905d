import { useNavigation, useRouter } from "expo-router";
import { useMemo } from "react";
import { resetShellStack, shellState, type RootNavigation } from "@/core/navigation/shellStack";
import type { ChatTarget } from "./state";
import { useAppStore } from "./store";

const ROUTES = {
  phone: { screen: "phone/index", address: "/phone" },
  chat_list: { screen: "chat/index", address: "/chat" },
  private: { screen: "chat/private", address: "/chat/private" },
  legacy_onboarding: { screen: null, address: "/legacy-onboarding" },
} as const satisfies Record<ChatTarget["kind"], { screen: string | null; address: string }>;

/** The session store's actions; each then opens the place that it returns. A failed action opens nothing. */
export function useAppNavigation() {
  const router = useRouter();
  const navigation = useNavigation<RootNavigation>("/");
  return useMemo(() => {
    const store = useAppStore.getState();

    function goTo(target: ChatTarget | null): void {
      if (!target) return;
      const { screen, address } = ROUTES[target.kind];
      if (screen && resetShellStack(navigation, screen)) return;
      router.replace(address);
    }

    const thenGo =
      <Arguments extends unknown[]>(action: (...values: Arguments) => Promise<ChatTarget | null>) =>
      async (...values: Arguments) =>
        goTo(await action(...values));

    return {
      bootstrapAuth: thenGo(store.bootstrapAuth),
      login: thenGo(store.login),
      sendRegistrationEmailCode: store.sendRegistrationEmailCode,
      sendRegistrationPhoneCode: store.sendRegistrationPhoneCode,
      registerWithEmail: thenGo(store.registerWithEmail),
      registerWithPhone: thenGo(store.registerWithPhone),
      /** The shell opens the sign-in page by itself; navigating here as well would open it twice. */
      logout: store.logout,
      selectChat(chatId: string, beingId: string) {
        const target = store.selectChat(chatId, beingId);
        if (!isPrivateChatOnTop(navigation)) goTo(target);
      },
      startNewChat: (beingId: string) => goTo(store.startNewChat(beingId)),
      createChat: store.createChat,
      backToChatList: () => goTo(store.backToChatList()),
      deleteActiveBeing: thenGo(store.deleteActiveBeing),
      deleteBeing: thenGo(store.deleteBeing),
      goTo,
    };
  }, [navigation, router]);
}

function isPrivateChatOnTop(navigation: RootNavigation): boolean {
  const stack = shellState(navigation);
  const top = stack?.routes[stack.index ?? stack.routes.length - 1];
  return top?.name === ROUTES.private.screen;
}
