export { PhoneMePage as default } from "@/features/phone/me/PhoneMePage";
