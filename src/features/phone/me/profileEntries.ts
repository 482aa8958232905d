import type { Href } from "expo-router";

export type PhoneProfileEntry = {
  id: "works" | "beings" | "inbox" | "checkIn" | "invitations" | "skins" | "settings" | "contact";
  /** Text key of the label. */
  label: string;
  icon: string;
  /** Absent if the entry opens a sheet on the same page. */
  path?: Href;
};

export const phoneProfileGroups: { title: string; entries: PhoneProfileEntry[] }[] = [
  {
    title: "benefits.daily",
    entries: [
      { id: "works", label: "growth.works", icon: "bookmark", path: "/growth/works" },
      { id: "beings", label: "phone.manageBeings", icon: "users", path: "/beings?source=phone" },
      { id: "inbox", label: "chat.accountMenu.inbox", icon: "mail", path: "/inbox" },
      { id: "checkIn", label: "chat.accountMenu.checkIn", icon: "calendar", path: "/check-in" },
      { id: "invitations", label: "chat.accountMenu.invitations", icon: "user-plus", path: "/invites" },
      { id: "skins", label: "skinStudio.title", icon: "layout", path: "/skins" },
    ],
  },
  {
    title: "benefits.help",
    entries: [
      { id: "settings", label: "chat.accountMenu.settings", icon: "settings", path: "/settings" },
      { id: "contact", label: "chat.accountMenu.contact", icon: "message-circle" },
    ],
  },
];
