import { View } from "react-native";
import type { SocialAttachment } from "@/core/rpc/gen/companion/v1/social_pb";
import { SocialPublicImage } from "@/ui/media/SocialImages";

/** One picture is shown whole; several lie side by side as squares, so that no post is longer than the screen. */
export function Pictures({ pictures }: { pictures: SocialAttachment[] }) {
  if (pictures.length === 0) return null;
  if (pictures.length === 1) return <SocialPublicImage attachment={pictures[0]!} />;
  const columns = pictures.length === 2 || pictures.length === 4 ? 2 : 3;
  const rows = Array.from({ length: Math.ceil(pictures.length / columns) }, (_, row) =>
    Array.from({ length: columns }, (_, column) => pictures[row * columns + column]),
  );
  return (
    <View className="gap-1.5">
      {rows.map((row, index) => (
        <View key={index} className="flex-row gap-1.5">
          {row.map((picture, column) => (
            <View key={picture?.id ?? column} className="flex-1">
              {picture && <SocialPublicImage square attachment={picture} />}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}
