export { default } from "../chat/_layout";
