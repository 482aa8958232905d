import { View } from "react-native";
import { ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";

/** Stands where there is nothing to edit, and says why. */
export function MessagePage({ title, message }: { title: string; message: string }) {
  const goBack = useGoBack("/beings");
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={goBack} />
      <View className="flex-1 items-center justify-center px-8 pb-24">
        <ProductText tone="secondary" className="text-center">
          {message}
        </ProductText>
      </View>
    </ProductPage>
  );
}
