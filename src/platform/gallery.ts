import { requireOptionalNativeModule } from "expo";
import { Platform } from "react-native";

export type Gallery = {
  /** Asks for permission to add pictures, never to see them. */
  mayAdd: () => Promise<boolean>;
  add: (uri: string) => Promise<void>;
};

/** From Android 11 on, adding needs no permission, and the library would ask for access to all files. */
const ADDS_FREELY = 30;

const load = () => import("expo-media-library");

/** The phone's picture gallery; undefined where there is none. */
export const gallery: Gallery | undefined = requireOptionalNativeModule("ExpoMediaLibraryNext")
  ? {
      mayAdd: async () =>
        Number(Platform.Version) >= ADDS_FREELY || (await (await load()).requestPermissionsAsync(true)).granted,
      add: async (uri) => void (await (await load()).Asset.create(uri)),
    }
  : undefined;
