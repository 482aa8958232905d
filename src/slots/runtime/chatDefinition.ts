import type { UIDefinition } from "@ostrel/loom-ui";
import { presentationContractId, presentationContractVersion, presentationHostModule } from "../contractVersion";
import type * as Contract from "./contract";

/** What the app offers to skins: one surface, "chat", which stands for every page. */
export const chatDefinition: UIDefinition = {
  id: presentationContractId,
  version: presentationContractVersion,
  module: presentationHostModule,
  components: {},
  surfaces: {
    chat: {
      // Only compiling and editing need the contract's long texts, so the start doesn't pay for them.
      get project() {
        // eslint-disable-next-line @typescript-eslint/no-require-imports
        return (require("./contract") as typeof Contract).chatContract;
      },
    },
  },
};
