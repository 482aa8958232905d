export { PhoneContactsPage as default } from "@/features/phone/contacts/PhoneContactsPage";
