import { createContext } from "react";
import type { ImageSourcePropType } from "react-native";

export type AvatarShape = "circle" | "rounded";

/** The frames that the account and its beings have earned and wear. The growth feature provides them. */
export type AvatarFrames = {
  ofUser?: (shape: AvatarShape) => ImageSourcePropType | undefined;
  ofBeing?: (beingId: string, shape: AvatarShape) => ImageSourcePropType | undefined;
};

export const AvatarFramesContext = createContext<AvatarFrames>({});
