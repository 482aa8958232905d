/*
 * Renders a bare AppStack without passing it any options.
 */
import { AppStack } from "@/core/navigation/AppStack";

export const ChatHistorySearchLayout = () => <AppStack />;
