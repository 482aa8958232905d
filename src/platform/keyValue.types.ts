/** Texts by key, kept until removed. */
export interface KeyValueStorage {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export type ListedKeyValueStorage = KeyValueStorage & { keys(): Promise<string[]> };
