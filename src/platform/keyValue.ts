import { createKeyValueDatabase } from "./keyValueDatabase";

// Replaces the library's own storage, with the same file and table. That storage makes twelve queries before it is
// open, and each answer waits while the app's start keeps the JavaScript thread busy.
export const keyValue = createKeyValueDatabase("ExpoSQLiteStorage");
