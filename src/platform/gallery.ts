import { requireOptionalNativeModule } from "expo";

export type Gallery = {
  /** Asks for leave to add pictures, never to see them. */
  mayAdd: () => Promise<boolean>;
  add: (uri: string) => Promise<void>;
};

const load = () => import("expo-media-library");

/** The phone's own pictures, where there are any. */
export const gallery: Gallery | undefined = requireOptionalNativeModule("ExpoMediaLibraryNext")
  ? {
      mayAdd: async () => (await (await load()).requestPermissionsAsync(true)).granted,
      add: async (uri) => void (await (await load()).Asset.create(uri)),
    }
  : undefined;
