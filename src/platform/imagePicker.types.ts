/** A file as a picker returns it. Fields that the picker doesn't know are missing. */
export interface PickedAsset {
  uri: string;
  name?: string;
  mimeType?: string;
  size?: number;
  width?: number;
  height?: number;
}

/** Each choice gives null when the user cancels. */
export interface ImagePicker {
  /** Images in the order chosen; a limit of 0 means any number. */
  choose(limit: number): Promise<PickedAsset[] | null>;
  requestCamera(): Promise<boolean>;
  takePhoto(): Promise<PickedAsset[] | null>;
  /** What the user chose while the system had ended the app behind the picker. */
  pending(): Promise<PickedAsset[] | null>;
}
