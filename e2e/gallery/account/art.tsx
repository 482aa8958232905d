/*
 * Stacks the wordmark, the welcome art in its three kinds and the brand in its register mode in
 * one centred column. It reads no parameters and keeps no state, so nothing here varies between
 * visits.
 */
import { View } from "react-native";
import { AuthBrand } from "@/features/account/AuthBrand";
import { OstrelWordmark } from "@/features/account/OstrelWordmark";
import { BeingWelcomeArt } from "@/ui/brand/BeingWelcomeArt";
import { ProductPage } from "@/ui/kit";

/** The drawings of the first minutes, large enough to judge them. */
export default function Art() {
  return (
    <ProductPage>
      <View className="items-center gap-6 pt-6">
        <OstrelWordmark width={340} />
        <BeingWelcomeArt kind="chat" width={280} />
        <BeingWelcomeArt kind="time" width={280} />
        <BeingWelcomeArt kind="document" width={280} />
        <AuthBrand mode="register" />
      </View>
    </ProductPage>
  );
}
