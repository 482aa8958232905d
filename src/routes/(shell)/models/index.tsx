export { ModelPickerPage as default } from "@/features/beings/models/ModelPickerPage";
