import { createKeyValueDatabase } from "./keyValueDatabase";

// The library has such a storage, too. It asks the database twelve times before it is open, and each answer waits until
// the app's start leaves the thread free. The file and its table are the same.
export const keyValue = createKeyValueDatabase("ExpoSQLiteStorage");
