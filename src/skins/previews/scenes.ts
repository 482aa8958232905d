/*
 * Describes what a preview can show and at which sizes: scenes with their states, the ones a
 * finished skin has to pass, devices to imitate, and the pictures kept of each skin. Scene titles
 * and descriptions are getters that translate on each read, while gallery titles stay bare keys.
 * `skinPreviewPages` flattens scenes into pages, and `getPreviewSizes` combines the window with
 * the viewports. The gallery and the overview make up `skinPreviewResources`, whose order fixes
 * the place of each fingerprint, and `skinPreviewCoverage` refers to gallery pictures by their
 * ids.
 */
import { Dimensions } from "react-native";
import { exists, t } from "@/core/i18n";
import type { Insets } from "@/slots/seam";

type PreviewState = { id: string; title: string; description?: string; components?: string[] };
/**
 * States go one level deep: a state has no states of its own.
 */
export type PreviewScene = PreviewState & { states?: PreviewState[] };

/** Texts follow the app's language: each is looked up when it is read. */
const named = (id: string, title: string, more: Omit<PreviewScene, "id" | "title"> = {}): PreviewScene => ({
  id,
  get title() {
    // A title without a translation is shown as it stands, so a slot name such as `NavigationBar`
    // can be passed as both id and title.
    return exists(title) ? t(title) : title;
  },
  ...more,
});

/**
 * Adds the getter to the very object it is given and returns it, so a state shared between scenes
 * would gain the description everywhere. `enumerable` has to be set, because a property defined
 * this way is otherwise skipped by spreads and key listings. Spreading a scene reads its getters
 * once and fixes the texts in the language of that moment.
 */
const described = (scene: PreviewScene, key: string): PreviewScene =>
  Object.defineProperty(scene, "description", { enumerable: true, get: () => t(key) });

/**
 * Spread into both `phone-conversation` and `phone-stickers`, which therefore hold the same
 * `components` array; a change to it shows in both.
 */
const phoneConversation = {
  components: [
    "theme",
    "layout",
    "Background",
    "PhoneConversationHeader",
    "PhoneMessage",
    "PhoneComposer",
    "PhonePanel",
    "PhonePanelItem",
    "Notice",
    "Avatar",
  ],
};
/**
 * This state and the next two are single objects listed under several scenes, so a change to one
 * shows wherever it stands: `streaming` belongs to `root`, `Composer` and `Message`.
 */
const streaming = named("streaming", "uiStudio.previewStreaming");
const multiline = named("multiline", "uiStudio.previewMultilineState");
const stickers = named("stickers", "phone.stickers.open");

/** Everything of the app that can be looked at: the whole chat page in its states, then each slot alone. */
export const previewScenes: PreviewScene[] = [
  named("root", "uiStudio.previewRoot", {
    components: ["theme", "layout", "Background", "Header", "Message", "Composer", "Notice", "Avatar", "Attachment"],
    states: [
      named("overview", "skinStudio.overview", { components: ["theme", "Background", "Message"] }),
      described(named("large-text", "uiStudio.previewLargeText"), "uiStudio.previewLargeTextDescription"),
      described(named("keyboard", "uiStudio.previewKeyboardState"), "uiStudio.previewKeyboardDescription"),
      named("phone-list", "skinStudio.scenes.phoneList", {
        components: ["theme", "layout", "Background", "PhoneHeader", "PhoneList", "PhoneTabBar", "Avatar"],
      }),
      named("phone-notification", "skinStudio.targets.MessageBanner", {
        components: ["theme", "MessageBanner", "Avatar"],
      }),
      named("phone-conversation", "skinStudio.scenes.phoneConversation", phoneConversation),
      named("phone-stickers", "phone.stickers.open", phoneConversation),
      named("phone-me", "skinStudio.scenes.phoneMe", {
        components: [
          "theme",
          "layout",
          "Background",
          "PhoneHeader",
          "PhoneProfile",
          "PhoneAccount",
          "PhoneModeSwitch",
          "PhoneTabBar",
          "Avatar",
        ],
      }),
      named("product", "settings.title", {
        components: ["theme", "layout", "Background", "NavigationBar", "Surface", "ListRow", "Switch", "Avatar"],
      }),
      named("product-overlay", "common.edit", { components: ["theme", "Surface", "Button", "Field"] }),
      streaming,
      named("menu", "uiStudio.previewMenu", { components: ["theme", "Menu"] }),
      named("drawer", "uiStudio.previewDrawer", { components: ["theme", "layout", "Background", "Drawer", "Avatar"] }),
    ],
  }),
  ...["NavigationBar", "Surface", "ListRow", "Button", "Field", "Option", "Switch"].map((id) => named(id, id)),
  named("PhoneConversationHeader", "skinStudio.targets.PhoneConversationHeader"),
  named("PhoneComposer", "skinStudio.targets.PhoneComposer", {
    states: [multiline, named("quote", "phone.quoteMessage"), stickers],
  }),
  named("PhoneAccount", "skinStudio.targets.PhoneAccount"),
  named("PhoneModeSwitch", "phone.switchToChat"),
  named("PhoneList", "skinStudio.targets.PhoneList"),
  named("PhoneMessage", "skinStudio.targets.PhoneMessage", {
    states: [named("friend-request", "phone.friendRequestPreview"), named("output-state", "phone.typing")],
  }),
  named("PhonePanelItem", "skinStudio.targets.PhonePanelItem"),
  named("PhonePanel", "skinStudio.targets.PhonePanel", { states: [stickers] }),
  named("PhoneProfile", "skinStudio.targets.PhoneProfile"),
  named("PhoneHeader", "skinStudio.targets.PhoneHeader"),
  named("PhoneTabBar", "skinStudio.targets.PhoneTabBar"),
  named("MessageBanner", "skinStudio.targets.MessageBanner"),
  named("Header", "uiStudio.previewHeader", { states: [named("long-names", "uiStudio.previewLongNames")] }),
  named("Composer", "uiStudio.previewComposer", { states: [multiline, streaming] }),
  named("Message", "uiStudio.previewMessage", {
    states: [named("large-text", "uiStudio.previewLargeText"), streaming],
  }),
  described(named("Drawer", "uiStudio.previewDrawer"), "uiStudio.previewDrawerDescription"),
  named("Background", "uiStudio.previewBackground"),
  named("ReturnToLatest", "chat.returnToLatest"),
  named("Notice", "uiStudio.previewNotice"),
  named("Avatar", "uiStudio.previewAvatar"),
  described(named("Menu", "uiStudio.previewMenu"), "uiStudio.previewMenuDescription"),
  named("Attachment", "uiStudio.previewAttachment"),
];

/** What has to be drawn without fault, at every preview size, before a skin counts as finished. */
export const requiredPreviewScenes: { scene: string; state?: string }[] = [
  { scene: "root" },
  ...[
    "overview",
    "large-text",
    "keyboard",
    "drawer",
    "menu",
    "phone-list",
    "phone-conversation",
    "phone-me",
    "phone-notification",
    "product",
    "product-overlay",
  ].map((state) => ({ scene: "root", state })),
  { scene: "Option" },
  { scene: "Composer", state: "multiline" },
  { scene: "Composer", state: "streaming" },
];

/**
 * `id` is the scene's id, with the state's id after a colon if there is one: the scene `Composer`
 * yields `Composer`, `Composer:multiline` and `Composer:streaming`. `title` is a plain string,
 * read from the getters while the pages are built, so pages built before a change of language keep
 * their old texts.
 */
type PreviewPage = { id: string; scene: string; state?: string; title: string };

/** Each scene and each of its states as a page of its own. */
export const skinPreviewPages = (scenes: PreviewScene[]): PreviewPage[] =>
  scenes.flatMap(({ id, title, states = [] }) => [
    { id, scene: id, title },
    ...states.map((state) => ({
      id: `${id}:${state.id}`,
      scene: id,
      state: state.id,
      title: `${title} · ${state.title}`,
    })),
  ]);

/** A device to imitate. */
export type PreviewViewport = { width: number; height: number; safeArea: Insets };
export type PreviewViewportKey = "small" | "standard" | "large";

/**
 * The whole table goes into the fingerprints through `buildOf` in skinPreviews.ts. Changing one
 * number here therefore outdates the stored pictures of every size, not just those drawn at the
 * changed one.
 */
export const previewViewports: Record<PreviewViewportKey, PreviewViewport> = {
  small: { width: 320, height: 568, safeArea: { top: 20, bottom: 0, left: 0, right: 0 } },
  standard: { width: 390, height: 844, safeArea: { top: 47, bottom: 34, left: 0, right: 0 } },
  large: { width: 430, height: 932, safeArea: { top: 59, bottom: 34, left: 0, right: 0 } },
};

/** The sizes that a finished skin has to suit: this device's first. */
export function getPreviewSizes(): { width: number; height: number }[] {
  const { width, height } = Dimensions.get("window");
  // A window can have a fractional size. Without rounding it would fail the exact comparison
  // below, and nearly the same size would be listed twice.
  const own = { width: Math.round(width), height: Math.round(height) };
  // The order decides who survives the cut to two. A 360 × 800 window is followed by small and
  // large, a 320 × 568 one by large and standard, a 430 × 932 one by small and standard.
  const others = [previewViewports.small, previewViewports.large, previewViewports.standard]
    .filter((viewport) => viewport.width !== own.width || viewport.height !== own.height)
    .map((viewport) => ({ width: viewport.width, height: viewport.height }));
  // The filter drops at most one of the three viewports, so there are always two left to take and
  // the result has three sizes.
  return [own, ...others.slice(0, 2)];
}

/** A picture that stands for a skin; `title` is the key of its text. */
export type GalleryPage = { id: string; state?: string; title: string };

/**
 * `id` goes into slots and fingerprints, while `state` selects what to draw within the `root`
 * scene. The chat page has no state, and `renderSkinPreview` finds it by exactly that, so a second
 * entry without a state would never be found there. Titles and order count as well: the list is
 * part of the digest that forms a skin's index key.
 */
export const skinPreviewGallery: GalleryPage[] = [
  { id: "root", title: "skinStudio.scenes.chat" },
  { id: "drawer", state: "drawer", title: "skinStudio.scenes.drawer" },
  { id: "phone-list", state: "phone-list", title: "skinStudio.scenes.phoneList" },
  { id: "phone-conversation", state: "phone-conversation", title: "skinStudio.scenes.phoneConversation" },
  { id: "phone-me", state: "phone-me", title: "skinStudio.scenes.phoneMe" },
  { id: "product", state: "product", title: "settings.title" },
];

/**
 * Stands apart from the gallery but is kept with it: as the last resource, its fingerprint comes
 * after the six of the gallery.
 */
export const skinPreviewOverview: GalleryPage = { id: "overview", state: "overview", title: "skinStudio.overview" };

/** The pictures that are kept of each skin; a skin's fingerprints stand in this order. */
export const skinPreviewResources: GalleryPage[] = [...skinPreviewGallery, skinPreviewOverview];

/**
 * Taken from the gallery alone, so `overview` is missing here although its picture is kept. In the
 * table below, an empty list means that no gallery picture shows the part.
 */
const everyPage = skinPreviewGallery.map(({ id }) => id);
/**
 * Several entries below hold this same array, as others do `everyPage`, so changing it in place
 * would alter all of them.
 */
const chatPages = ["root", "drawer"];

/** On which pictures each part of a skin can be seen. */
export const skinPreviewCoverage: Record<string, string[]> = {
  NavigationBar: ["product"],
  Surface: ["phone-me", "product"],
  ListRow: ["phone-me", "product"],
  Button: ["phone-me"],
  Field: [],
  Option: [],
  Switch: ["product"],
  Header: chatPages,
  Composer: chatPages,
  Message: chatPages,
  Background: everyPage,
  Notice: [...chatPages, "phone-conversation"],
  Avatar: everyPage,
  Attachment: chatPages,
  theme: everyPage,
  layout: everyPage,
  PhoneConversationHeader: ["phone-conversation"],
  PhoneComposer: ["phone-conversation"],
  PhoneAccount: ["phone-me"],
  PhoneModeSwitch: ["phone-me"],
  PhonePanelItem: ["phone-conversation"],
  PhoneList: ["phone-list"],
  PhoneMessage: ["phone-conversation"],
  PhonePanel: ["phone-conversation"],
  PhoneProfile: ["phone-me"],
  PhoneHeader: ["phone-list", "phone-me"],
  PhoneTabBar: ["phone-list", "phone-me"],
  Menu: [],
  MessageBanner: [],
  ReturnToLatest: [],
  Drawer: ["drawer"],
};
