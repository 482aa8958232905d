/** Names the contract between the app and its skins: what the slots are given, and what they may use. */
export const presentationContractVersion = "87191d6f40b38666d3100acf1c3405e246b1a7843bd5b51cd8cdd52dea91d08f";

export const presentationContractId = "ostrel.chat";

/** The module from which skins import the types of the app. */
export const presentationHostModule = "@ostrel/host";
