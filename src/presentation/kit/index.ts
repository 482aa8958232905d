export * from "./controls";
export { ProductHeader, ProductPage } from "./ProductPage";
export { ProductDisclosure, ProductListGroup, ProductSurface } from "./ProductSurface";
export { ProductText } from "./ProductText";
export { MAX_FONT_SCALE, Text, TextInput, type TextInputProps, type TextProps } from "./Text";
export { AvatarFramesContext, type AvatarFrames } from "./avatarFrames";
export { BeingAvatar, UserAvatar } from "./avatars";
export { UserAccountOverview, UserAccountSummary, UserAvatarSettingEntry } from "./account";
export { LongTextEditor } from "./LongTextEditor";
