import { useEffect, useRef } from "react";
import type { PhoneSpeechPlayerProps } from "./hiddenPlayer.types";

export type * from "./hiddenPlayer.types";

export function PhoneSpeechPlayer({ uri, paused, onEvent }: PhoneSpeechPlayerProps) {
  const player = useRef<HTMLAudioElement>(null);
  const report = useRef(onEvent);
  useEffect(() => {
    report.current = onEvent;
  });
  useEffect(() => {
    if (paused) return player.current?.pause();
    player.current?.play().catch(({ name }: Error) => {
      // Pausing before the sound has begun makes `play` fail with an AbortError, which isn't a failure.
      if (name !== "AbortError") report.current("error");
    });
  }, [paused]);
  return (
    <audio
      ref={player}
      src={uri}
      onPlaying={() => onEvent("playing")}
      onError={() => onEvent("error")}
      onEnded={() => onEvent("ended")}
    />
  );
}
