import { useRouter } from "expo-router";
import { memoriesOf } from "@/core/navigation/addresses";
import { useParameter } from "@/core/navigation/useParameter";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useGoBack } from "@/ui/kit";
import { useHippocampusPalette } from "../frame/palette";
import { useHippocampus } from "../HippocampusNavigationProvider";
import { HippocampusMemories } from "./HippocampusMemories";
import { useMemoryWays } from "./useMemoryWays";

/** All memories of a being, or one of them in full. */
export function MemoryBrowserPage() {
  const router = useRouter();
  const beingId = useParameter("beingId");
  const entryId = useParameter("entryId");
  const kind = useParameter("kind") || "editable";
  const origin = useParameter("origin") === "personality" ? "personality" : "memories";
  const { setRevisionEntry } = useHippocampus();
  const canShape = useClientSettings(({ values }) => values.contact.shapeEnabled);
  const { onRead, onEdit } = useMemoryWays(beingId, origin);
  return (
    <HippocampusMemories
      beingId={beingId}
      selected={entryId ? { id: entryId, kind } : undefined}
      palette={useHippocampusPalette()}
      onClose={useGoBack(memoriesOf(beingId))}
      onRead={onRead}
      onEdit={onEdit}
      onRevise={
        canShape
          ? (entry) => {
              setRevisionEntry({ id: entry.id, kind: entry.kind });
              if (origin === "personality") {
                router.dismissTo({ pathname: "/beings/[beingId]/personality", params: { beingId } });
              } else {
                router.dismissTo(memoriesOf(beingId));
              }
            }
          : undefined
      }
    />
  );
}
