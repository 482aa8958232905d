export { default } from "../messages/_layout";
