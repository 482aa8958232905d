import { useState } from "react";
import { View } from "react-native";
import {
  BeingAvatar,
  PrimaryButton,
  ProductButton,
  ProductDisclosure,
  ProductHeader,
  ProductListGroup,
  ProductOption,
  ProductPage,
  ProductRow,
  ProductSurface,
  ProductSwitch,
  ProductText,
  ProductTextField,
  UserAccountOverview,
  UserAvatarSettingEntry,
} from "@/presentation/kit";
import { PresentationIcon, ProductPresentationScope } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

const press = { onPress: () => undefined };

/** A settings page as features build it from the kit. */
export default function Pages() {
  const [notify, setNotify] = useState(true);
  const [pace, setPace] = useState("Gentle");
  const [name, setName] = useState("周念");
  const { colors } = useTheme();
  const more = <PresentationIcon name="chevron-right" size={18} color={colors.muted} />;
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="pb-10">
        <ProductHeader title="Preferences" onBack={press.onPress} />
        <View className="gap-4 px-5 pt-2">
          <ProductSurface className="flex-row items-center gap-3 p-4">
            <BeingAvatar name="Mira" tone="accent" shape="circle" size={36} />
            <View className="flex-1">
              <ProductText role="heading">Mira</ProductText>
              <ProductText role="caption" tone="secondary">
                Together since spring
              </ProductText>
            </View>
            <BeingAvatar fallback="brand" shape="circle" size={36} />
          </ProductSurface>
          <UserAccountOverview compact actionLabel="Edit" onPress={press.onPress} />
          <UserAvatarSettingEntry label="周念" description="Everyone on the plaza sees it." onPress={press.onPress} />
          <ProductListGroup
            className="px-4"
            items={[
              {
                key: "theme",
                content: (
                  <ProductRow
                    icon="moon"
                    Icon={PresentationIcon}
                    title="Appearance"
                    value="System"
                    trailing={more}
                    action={press}
                  />
                ),
              },
              {
                key: "language",
                content: (
                  <ProductRow
                    icon="globe"
                    Icon={PresentationIcon}
                    title="语言"
                    value="简体中文"
                    trailing={more}
                    action={press}
                  />
                ),
              },
              { key: "hidden", visible: false, content: <ProductRow title="Never shown" /> },
              {
                key: "notify",
                content: (
                  <ProductRow
                    icon="bell"
                    Icon={PresentationIcon}
                    title="Messages on their own"
                    description="Beings may write first when something reminds them of you."
                    trailing={
                      <ProductSwitch
                        accessibilityLabel="Messages on their own"
                        value={notify}
                        onValueChange={setNotify}
                      />
                    }
                  />
                ),
              },
            ]}
          />
          <View className="flex-row gap-2" role="radiogroup">
            {["Rarely", "Gentle", "Often"].map((label) => (
              <ProductOption
                key={label}
                label={label}
                variant="segment"
                selected={pace === label}
                style={{ flex: 1 }}
                action={{ onPress: () => setPace(label) }}
              />
            ))}
          </View>
          <ProductTextField
            label="What should they call you?"
            hint="Only your beings see this name."
            value={name}
            onChangeText={setName}
          />
          <ProductTextField label="Invite code" error="This code has expired." defaultValue="SPRING-26" />
          <ProductDisclosure title="Advanced" defaultOpen>
            <ProductText tone="secondary">Time zone, minor mode and the diagnostic log live here.</ProductText>
          </ProductDisclosure>
          <PrimaryButton label="Save" icon="check" onPress={press.onPress} />
          <PrimaryButton label="Saving…" busy onPress={press.onPress} />
          <View className="flex-row gap-2">
            <View className="flex-1">
              <ProductButton label="Cancel" variant="secondary" action={press} />
            </View>
            <View className="flex-1">
              <ProductButton label="Sign out" variant="danger-soft" action={press} />
            </View>
          </View>
        </View>
      </ProductPage>
    </ProductPresentationScope>
  );
}
