/*
 * Lays out one long settings page from kit components, with static variants next to a few live
 * controls. Three pieces of local state feed the switches, the pace options and the name field,
 * and each control writes straight back to its own piece. Every other handler does nothing, so
 * pressing a button, a row or the header leaves the page as it is. Nothing is saved, and a fresh
 * mount brings back the starting values.
 */
import { useState } from "react";
import { View } from "react-native";
import { PresentationIcon, ProductPresentationScope } from "@/slots/seam";
import {
  BeingAvatar,
  IconButton,
  SettingRow,
  LoadFailure,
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
  SwitchRow,
  UserAccountOverview,
  UserAvatarSettingEntry,
} from "@/ui/kit";

/**
 * One inert action for the whole page. Kit buttons that take an `action` get the object itself,
 * while components with a plain callback get `press.onPress`.
 */
const press = { onPress: () => undefined };

/** A settings page as features build it from the kit. */
export default function Pages() {
  // Shared by two controls, the switch in the list row and the one under "Advanced". Turning
  // either off turns the other off too, which shows both switch forms in the same state.
  const [notify, setNotify] = useState(true);
  // Must equal one of the labels in the radio group below, since selection is a plain string
  // comparison. Starting from "Gentle", pressing "Often" makes only that segment selected; a value
  // outside the three labels would leave none selected.
  const [pace, setPace] = useState("Gentle");
  // Makes the name field a controlled one: its text comes from here and each edit is written back.
  // The invite code field keeps its own text instead, from a default value.
  const [name, setName] = useState("周念");
  // The list group includes an entry with `visible: false` on purpose, so its "Never shown" row
  // should stay out of the list. The save button appears twice, idle and busy, to compare the two
  // looks without having to start any work.
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="pb-10">
        <ProductHeader
          title="Preferences"
          onBack={press.onPress}
          right={<IconButton icon="edit-3" label="Write" onPress={press.onPress} />}
        />
        <View className="gap-4 px-5 pt-2">
          <ProductSurface className="flex-row items-center gap-3 p-4">
            <BeingAvatar name="Mira" shape="circle" size={36} />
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
                content: <SettingRow icon="moon" title="Appearance" value="System" onPress={press.onPress} />,
              },
              {
                key: "language",
                content: <SettingRow icon="globe" title="语言" value="简体中文" onPress={press.onPress} />,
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
            <SwitchRow
              label="Times beside messages"
              hint="Only on this phone."
              value={notify}
              onValueChange={setNotify}
            />
          </ProductDisclosure>
          <LoadFailure inline text="The plans couldn't be loaded." onRetry={press.onPress} />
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
