import { useCallback, useState } from "react";
import { keptForSession } from "@/core/sessionGuard";
import { withDeadline } from "@/core/shared/deadline";
import { toBase64 } from "@/platform/crypto";
import { useAccessToken } from "@/session/state";
import { useLoaded } from "./useLoaded";

type PublicImage = { uri: string; failed: boolean };

/** After this time, the image counts as failed and the user can try again. */
const PATIENCE_MS = 60_000;

const NONE: PublicImage = { uri: "", failed: false };

async function fetchImage(address: string, accessToken: string, signal: AbortSignal): Promise<string> {
  const response = await fetch(address, {
    // A tunnel in front of the server would answer with its warning page otherwise.
    headers: { Authorization: `Bearer ${accessToken}`, "ngrok-skip-browser-warning": "1" },
    cache: "no-store",
    signal,
  });
  if (!response.ok) throw new Error(`public_image_http_${response.status}`);
  const bytes = new Uint8Array(await response.arrayBuffer());
  return `data:${response.headers.get("Content-Type") ?? "image/jpeg"};base64,${toBase64(bytes)}`;
}

/**
 * Avatars appear on page after page. One that was shown before is shown again until it has loaded, also without a
 * connection.
 */
const knownFaces = keptForSession(() => new Map<string, string>());

/** An image of the social network, kept in memory only; an empty address has none. */
export function usePublicImage(address: string, { isFace = false } = {}): PublicImage & { retry: () => void } {
  const accessToken = useAccessToken();
  const [attempt, setAttempt] = useState({ count: 0, accessToken });
  const key = accessToken && address && JSON.stringify([address, attempt.count]);
  const image = useLoaded(key, (left) =>
    withDeadline(PATIENCE_MS, (signal) => fetchImage(address, accessToken, signal), { left }).then(
      (uri) => {
        if (isFace) knownFaces().set(address, uri);
        return { uri, failed: false };
      },
      () => ({ uri: "", failed: true }),
    ),
  );
  const retry = useCallback(() => setAttempt(({ count }) => ({ count: count + 1, accessToken })), [accessToken]);
  const { uri, failed } = image ?? NONE;
  // A renewed session is no reason to load the picture again, unless it couldn't be loaded with the old one.
  if (failed && attempt.accessToken !== accessToken) retry();
  return { uri: uri || (knownFaces().get(address) ?? ""), failed, retry };
}
