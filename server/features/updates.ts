import type { Feature } from "../feature";

const DEBUG_PASSWORD = process.env.OSTREL_DEBUG_PASSWORD ?? "debug";

/** The updates that testers may choose from. The code itself comes from the update service. */
export const updates: Feature = {
  calls: {
    verifyDebugOTAAccess: ({ password }) => ({ valid: password === DEBUG_PASSWORD }),
    listDebugOTAVersions: () => ({
      versions: [3, 2, 1].map((otaVersion) => ({
        otaVersion: String(otaVersion),
        publishedAt: String(Date.UTC(2026, 10, otaVersion)),
      })),
    }),
  },
};
