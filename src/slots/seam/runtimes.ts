import { createUIRuntime } from "@ostrel/loom-ui";
import { runtimeOptions } from "../runtime";

/** Shows the skin that the user applied. */
export const uiRuntime = createUIRuntime(runtimeOptions);

/** Never receives a skin: what it draws keeps the built-in look. */
export const systemUIRuntime = createUIRuntime(runtimeOptions);
