import type { ComponentProps } from "react";
import { ScrollView } from "react-native";
import { useFocusFollowing } from "../touch/focusFollowing";

/** How pages, sheets and menus scroll: without a bounce or a bar, and a tap on a button counts while the keyboard is up. */
export const ScrollArea = (props: ComponentProps<typeof ScrollView>) => (
  <ScrollView
    bounces={false}
    overScrollMode="never"
    showsVerticalScrollIndicator={false}
    keyboardShouldPersistTaps="handled"
    {...useFocusFollowing()}
    {...props}
  />
);
