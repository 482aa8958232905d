import type { Picture } from "../paint";
import { dalmet } from "./dalmet";
import { portrait } from "./figure";
import { ivro } from "./ivro";
import { kestin } from "./kestin";
import { oluma } from "./oluma";
import { parovi } from "./parovi";
import { places } from "./places";

const sitters = { parovi, oluma, kestin, ivro, dalmet };

export const portraits: Record<string, () => Picture> = Object.fromEntries([
  ...Object.entries(sitters).map(([name, sitter]) => [`${name}-portrait`, () => portrait(sitter())]),
  ...Object.entries(places).map(([name, draw]) => [`${name}-place`, draw]),
]);
