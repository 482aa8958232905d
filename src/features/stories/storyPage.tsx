import { Redirect, useLocalSearchParams } from "expo-router";
import type { ComponentType } from "react";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useAppStore } from "@/session/store";
import { ProductPresentationScope } from "@/slots/seam";

type PageOptions = {
  /** Set for a page that can show something before the server's settings have arrived. */
  opensEarly?: boolean;
};

/**
 * Wraps a page of the theater, which is closed in minor mode and where the server doesn't offer it. Passes the named
 * parameters of the address to the page. Another user gets a new page, a renewed session doesn't.
 */
export function storyPage<Name extends string>(
  parameters: readonly Name[],
  Content: ComponentType<Record<Name, string>>,
  { opensEarly = false }: PageOptions = {},
) {
  return function StoryPage() {
    const given = useLocalSearchParams();
    const userId = useAppStore((state) => state.userId);
    const inMinorMode = useAppStore((state) => state.me?.minorModeEnabled ?? false);
    const isReady = useClientSettings(({ isKnown }) => isKnown);
    const isOffered = useClientSettings(({ values }) => values.theater.showEntry);

    if (inMinorMode || (isReady && !isOffered)) return <Redirect href="/chat" />;
    const values = parameters.map((name) => given[name]);
    if (!userId || (!isReady && !opensEarly) || !values.every((value) => typeof value === "string" && value))
      return null;
    const props = Object.fromEntries(parameters.map((name, place) => [name, values[place]])) as Record<Name, string>;
    return (
      <ProductPresentationScope>
        <Content key={[userId, ...values].join(":")} {...props} />
      </ProductPresentationScope>
    );
  };
}
