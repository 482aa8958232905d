import { useQuery } from "@tanstack/react-query";
import { useCallback, useState } from "react";
import { hadNoAnswer } from "@/core/rpc/failureTexts";
import { createLimit } from "@/core/shared/async";
import { toBase64 } from "@/platform/crypto";
import { editImage } from "@/platform/images";
import { askServer } from "@/session/server/askServer";
import { keyOf, serverData } from "@/session/server/serverData";

/** A cover is the whole imported file, of several megabytes: more at once would fill the connection and the memory. */
const inTurn = createLimit(2);
const DEADLINE_MS = 90_000;

async function loadCover(cardId: string): Promise<string> {
  const answer = await askServer((client) => client.getRoleplayCard({ cardId, includeOriginal: true }), DEADLINE_MS);
  if (answer.kind === "failed") throw answer.failure;
  const png = answer.kind === "answered" ? answer.data.originalPng : new Uint8Array();
  if (png.length === 0) throw new Error("card_without_picture");
  return `data:image/png;base64,${toBase64(png)}`;
}

/**
 * A cover never changes, and a file without a picture won't get one. So only a lost connection is a reason to ask
 * again.
 */
const asItIs = { staleTime: "static", retry: (_: number, failure: unknown) => hadNoAnswer(failure) } as const;

/** The picture of a card, held as long as it is shown somewhere. */
export function useCover(cardId: string) {
  const queryKey = keyOf("cover", cardId);
  const [isDamaged, setDamaged] = useState(false);
  const { data, failureCount, refetch } = useQuery(
    {
      queryKey,
      queryFn: ({ signal }) =>
        inTurn(() => {
          // The cover has scrolled out of view before its download began.
          if (signal.aborted) throw new Error("cover_not_wanted");
          return loadCover(cardId);
        }),
      gcTime: 0,
      ...asItIs,
    },
    serverData,
  );
  const fail = useCallback(() => setDamaged(true), []);
  return {
    uri: isDamaged ? "" : (data ?? ""),
    failed: isDamaged || (data === undefined && failureCount > 0),
    fail,
    retry() {
      setDamaged(false);
      void serverData.cancelQueries({ queryKey, exact: true });
      void refetch();
    },
  };
}

const FACE_SIDE = 96;

/** In a portrait, faces are above the middle. */
const cutFace = (cover: string) =>
  editImage(cover, async (image) => {
    const side = Math.min(image.width, image.height);
    const [x, y] = [Math.floor((image.width - side) / 2), Math.floor((image.height - side) / 4)];
    await image.crop({ x, y, width: side, height: side });
    await image.resize({ width: FACE_SIDE });
    return `data:image/jpeg;base64,${await image.encode({ mimeType: "image/jpeg", quality: 0.85 })}`;
  });

/** A small piece of the cover, kept until the user leaves; empty until it is there. */
export function useCardFace(cardId: string): string {
  const { data = "" } = useQuery(
    {
      queryKey: keyOf("face", cardId),
      queryFn: async () => {
        const shown = serverData.getQueryData<string>(keyOf("cover", cardId));
        return cutFace(shown ?? (await inTurn(() => loadCover(cardId))));
      },
      ...asItIs,
    },
    serverData,
  );
  return data;
}
