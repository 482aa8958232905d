export { FeedPage as default } from "@/app/navigation/emptyPages";
