interface FileInfo {
  size: number;
  isFolder: boolean;
}

type DownloadOptions = { headers?: Record<string, string>; signal?: AbortSignal };

/** Random access to one file. */
export interface FileHandle {
  size(): Promise<number>;
  /** Gives fewer bytes at the end of the file. */
  read(offset: number, length: number): Promise<Uint8Array>;
  /** Settles when every byte is written; a gap before `offset` is filled with zeros. */
  write(offset: number, bytes: Uint8Array): Promise<void>;
  close(): Promise<void>;
}

/** Files and folders by address; a folder's address ends in "/". */
export interface Files {
  /** Kept until the app is removed. */
  readonly documents: string;
  /** The system may empty it when space runs short. */
  readonly cache: string;
  readonly temporary: string;
  /** The address of `names` inside `folder`. Always use it for names that come from users or servers. */
  join(folder: string, ...names: string[]): string;
  info(uri: string): Promise<FileInfo | undefined>;
  /** The names in a folder, none when it is absent. */
  list(folder: string): Promise<string[]>;
  /** Makes missing parents too; fine when it exists. */
  makeFolder(uri: string): Promise<void>;
  readText(uri: string): Promise<string>;
  readBytes(uri: string, range?: { offset?: number; length?: number }): Promise<Uint8Array>;
  /** Writing makes missing parent folders. */
  writeText(uri: string, text: string): Promise<void>;
  writeBytes(uri: string, bytes: Uint8Array): Promise<void>;
  /** Moving and copying replace the target. */
  move(from: string, to: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  /** A file, or a folder with its content; fine when absent. */
  delete(uri: string): Promise<void>;
  /** Opens a file for reading and writing and makes it when it is missing. */
  open(uri: string): Promise<FileHandle>;
  /** In bytes. */
  freeSpace(): Promise<number>;
  /** Writes the body to `to` only for a status of 200 to 299. An interrupted download leaves no file. */
  download(url: string, to: string, options?: DownloadOptions): Promise<{ status: number }>;
  /** Sends the file as the body of a POST. On a phone the upload continues while the app is in the background. */
  upload(uri: string, url: string, options?: DownloadOptions): Promise<{ status: number }>;
  /** An address that an image or audio element can show. */
  displayUri(uri: string): Promise<string>;
}
