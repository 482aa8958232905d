/*
 * Draws a settings page from fixed rows and switches, optionally with an edit dialog on top. Each
 * list is plain data that is mapped to ProductRow elements, and the handlers do nothing. The one
 * thing that can change is the text in the dialog's field.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import {
  ProductHeader,
  ProductListGroup,
  ProductPage,
  ProductRow,
  ProductSurface,
  ProductSwitch,
  ProductText,
  ProductTextField,
  UserAccountSummary,
} from "@/ui/kit";
import { ConfirmDialogContent } from "@/ui/sheets";
import { ignore, press } from "./actions";
import { portraits, SampleAvatar } from "./people";

/**
 * Reads the theme through a hook, so it has to be rendered as an element and not called as a
 * function from inside a loop.
 */
const Chevron = () => <PresentationIcon name="chevron-right" size={18} color={useTheme().colors.muted} />;

/** The settings, as an example of every ordinary page. */
export function ProductSamplePage({ withDialog }: { withDialog?: boolean }) {
  const { t, language } = useTranslation();
  // Every language other than "en" is shown as Simplified Chinese, so a third language needs a
  // case of its own here.
  const languageName = t(language === "en" ? "language.english" : "language.simplifiedChinese");
  // The key is split off before the rest is spread into ProductRow, since the list group takes it
  // beside the content. The remaining names must therefore match the props of the row.
  const rows = [
    { key: "language", icon: "globe", title: t("settings.language"), value: languageName },
    {
      key: "notifications",
      icon: "bell",
      title: t("previewSamples.notifications"),
      description: t("previewSamples.notificationsDescription"),
    },
    { key: "storage", icon: "database", title: t("previewSamples.storage"), value: "128 MB" },
  ];
  // Here value is split off as well, because it belongs to the trailing switch; left in the
  // spread, it would reach the row as its value.
  const switches = [
    { key: "sounds", icon: "volume-2", title: t("previewSamples.sounds"), value: true },
    { key: "reminders", icon: "book-open", title: t("previewSamples.reminders"), value: false },
  ];
  // The dialog comes after the page among the children, and so is painted above it.
  return (
    <View style={{ flex: 1 }}>
      <ProductPage>
        <ProductHeader title={t("settings.title")} onBack={ignore} />
        <View style={{ flex: 1, gap: 20, paddingHorizontal: 20, paddingTop: 8, overflow: "hidden" }}>
          <ProductSurface style={{ paddingHorizontal: 16, paddingVertical: 4 }}>
            <UserAccountSummary
              name={t("uiStudio.previewUser")}
              identifier={t("previewSamples.account")}
              avatar={<SampleAvatar portrait={portraits.cat} size={48} />}
              onPress={ignore}
            />
          </ProductSurface>
          <ProductListGroup
            className="px-4"
            items={rows.map(({ key, ...row }) => ({
              key,
              content: <ProductRow {...row} Icon={PresentationIcon} trailing={<Chevron />} action={press(row.title)} />,
            }))}
          />
          <ProductListGroup
            className="px-4"
            items={switches.map(({ key, value, ...row }) => ({
              key,
              content: (
                <ProductRow
                  {...row}
                  Icon={PresentationIcon}
                  trailing={<ProductSwitch accessibilityLabel={row.title} value={value} onValueChange={ignore} />}
                />
              ),
            }))}
          />
          <ProductText role="caption" tone="secondary" style={{ textAlign: "center" }}>
            {t("previewSamples.saved")}
          </ProductText>
        </View>
      </ProductPage>
      {withDialog && <DialogOverPage />}
    </View>
  );
}

/**
 * Fills the page's outer view absolutely, so it takes no room in the layout and the page beneath
 * keeps its size.
 */
function DialogOverPage() {
  const { t } = useTranslation();
  // The translated name is only the starting value. Typing replaces it, and a later change of
  // language leaves the field as it is.
  const [name, setName] = useState(t("uiStudio.previewUser"));
  return (
    <View style={StyleSheet.absoluteFill}>
      <ConfirmDialogContent
        title={t("common.edit")}
        message={t("previewSamples.saved")}
        confirmLabel={t("common.save")}
        onCancel={ignore}
        onConfirm={ignore}
      >
        <View style={{ marginTop: 16 }}>
          <ProductTextField label={t("settings.preferredNameLabel")} value={name} onChangeText={setName} />
        </View>
      </ConfirmDialogContent>
    </View>
  );
}
