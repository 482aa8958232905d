import { useEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { WebView } from "react-native-webview";
import type { PhoneSpeechPlayerProps } from "./hiddenPlayer.types";

export type * from "./hiddenPlayer.types";

const PAGE = `<audio id="player"></audio><script>
  const player = document.getElementById("player");
  const report = (event) => window.ReactNativeWebView.postMessage(event);
  player.onplaying = () => report("playing");
  player.onended = () => report("ended");
  player.onerror = () => report("error");
  function play() {
    // A pause before the sound has begun is no failure.
    player.play().catch(({ name }) => name !== "AbortError" && report("error"));
  }
</script>`;

/** Plays the sound in a web view, which accepts a data address: no file has to be written first. */
function createPhoneSpeechPlayer(WebPage: typeof WebView<object>) {
  return function WebViewPlayer({ uri, paused, onEvent }: PhoneSpeechPlayerProps) {
    const page = useRef<WebView<object>>(null);
    const [loaded, setLoaded] = useState(false);
    useEffect(() => {
      // `JSON.stringify` escapes the address, so it can't break out of the script.
      if (loaded) page.current?.injectJavaScript(`player.src = ${JSON.stringify(uri)}; true;`);
    }, [loaded, uri]);
    useEffect(() => {
      if (loaded) page.current?.injectJavaScript(paused ? "player.pause(); true;" : "play(); true;");
    }, [loaded, uri, paused]);
    return (
      <View style={styles.hidden} pointerEvents="none" aria-hidden importantForAccessibility="no-hide-descendants">
        <WebPage
          ref={page}
          source={{ html: PAGE }}
          mediaPlaybackRequiresUserAction={false}
          onLoadEnd={() => setLoaded(true)}
          onMessage={({ nativeEvent }) => onEvent(nativeEvent.data)}
          onError={() => onEvent("error")}
          onRenderProcessGone={() => onEvent("error")}
        />
      </View>
    );
  };
}

export const PhoneSpeechPlayer = createPhoneSpeechPlayer(WebView);

const styles = StyleSheet.create({
  hidden: { position: "absolute", width: 1, height: 1, opacity: 0 },
});
