import { View } from "react-native";
import { Text } from "@/ui/kit";
import { tagsOf } from "./officialBeings";

/** What one notices first about a character. `onPhoto` for tags that lie on a picture. */
export function Tags({ tags, onPhoto = false }: { tags: string; onPhoto?: boolean }) {
  return (
    <View className="flex-row flex-wrap gap-1.5">
      {tagsOf(tags).map((tag) => (
        <View key={tag} className={`rounded-full px-2.5 py-1 ${onPhoto ? "bg-white/20" : "bg-ostrel-accent-soft"}`}>
          <Text className={`font-geist text-[12px]/[16px] ${onPhoto ? "text-white" : "text-ostrel-accent"}`}>
            {tag}
          </Text>
        </View>
      ))}
    </View>
  );
}
