import { createHash, randomBytes, randomUUID, webcrypto } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { DatabaseSync, type SQLInputValue, type StatementSync } from "node:sqlite";
import { createFileModules } from "./expoFiles";
import { SharedObject, EventEmitter, NativeModule, SharedRef } from "./expoObjects";
import { createPictureModules } from "./expoPictures";
import { absentModules, standIn, type Members } from "./standIn";

const addListener = () => ({ remove() {} });

/** Modules that have only these members: any other member is undefined. */
const facts: Record<string, Members> = {
  ExponentConstants: { manifest: JSON.stringify({ name: "Ostrel", slug: "ostrel", version: "1.0.0" }) },
  ExpoUpdates: { isEnabled: false, isEmbeddedLaunch: true, runtimeVersion: "1", channel: "" },
  ExpoApplication: { nativeApplicationVersion: "1.0.0", nativeBuildVersion: "1" },
  ExpoDevice: { modelName: "Stand-in", osVersion: "14" },
};

/** Expo's modules. Files, database and secrets lie in the folder, so that another start finds them. */
export function createExpo(
  bundle: string,
  folder: string,
  serverUrl: string,
  colourButtons: (style: string) => Promise<void>,
): Members {
  const known: Record<string, Members> = {
    ExpoLocalization: {
      getLocales: () => [{ languageTag: "en-GB", languageCode: "en", regionCode: "GB", textDirection: "ltr" }],
      getCalendars: () => [{ calendar: "gregory", timeZone: "Europe/London", uses24hourClock: true }],
    },
    ExpoFontLoader: { getLoadedFonts: () => [] },
    ExpoNavigationBar: { setStyle: colourButtons },
    ExpoLinking: { getLinkingURL: () => null },
    ExpoCrypto: {
      randomUUID,
      getRandomValues: (values: Uint8Array<ArrayBuffer>) => webcrypto.getRandomValues(values),
      getRandomBytes: (count: number) => new Uint8Array(randomBytes(count)),
      digestStringAsync: async (algorithm: string, text: string) =>
        createHash(algorithm.replace("-", "")).update(text).digest("hex"),
    },
    ExpoSecureStore: createSecrets(join(folder, "secrets.json")),
    ExpoSQLite: { defaultDatabaseDirectory: folder, bundledExtensions: {}, NativeDatabase, NativeStatement },
    ...createFileModules(folder, serverUrl),
    ...createPictureModules(bundle, folder),
    ExpoFetchModule: createFetch(serverUrl),
  };
  const other = (name: string) => (/^[A-Z][a-z]/.test(name) ? class extends SharedObject {} : async () => undefined);
  return {
    EventEmitter,
    SharedObject,
    SharedRef,
    NativeModule,
    uuidv4: randomUUID,
    getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
    modules: standIn(Object.fromEntries(absentModules.map((name) => [name, undefined])), (name) =>
      name in facts
        ? standIn({ addListener, ...facts[name] }, () => undefined)
        : standIn({ addListener, ...known[name] }, other),
    ),
  };
}

function createSecrets(file: string): Members {
  const read = () => (existsSync(file) ? (JSON.parse(readFileSync(file, "utf8")) as Record<string, string>) : {});
  const keep = (secrets: object) => writeFileSync(file, JSON.stringify(secrets));
  return {
    getValueWithKeyAsync: async (key: string) => read()[key] ?? null,
    setValueWithKeyAsync: async (value: string, key: string) => keep({ ...read(), [key]: value }),
    deleteValueWithKeyAsync: async (key: string) => keep({ ...read(), [key]: undefined }),
  };
}

type Values = Record<string, SQLInputValue | boolean>;

class NativeDatabase extends SharedObject {
  readonly #database: DatabaseSync;
  constructor(path: string) {
    super();
    this.#database = new DatabaseSync(path);
  }
  async initAsync() {}
  async closeAsync() {
    this.#database.close();
  }
  async execAsync(sql: string) {
    this.#database.exec(sql);
  }
  async prepareAsync(statement: NativeStatement, sql: string) {
    statement.prepared = this.#database.prepare(sql);
    statement.prepared.setReturnArrays(true);
  }
}

class NativeStatement extends SharedObject {
  prepared!: StatementSync;
  #rows: unknown[] = [];
  /** The values are in the order of the statement's parameters. */
  async runAsync(_database: NativeDatabase, values: Values, blobs: Values) {
    const given = Object.values({ ...values, ...blobs }).map((value) =>
      typeof value === "boolean" ? Number(value) : value,
    );
    if (this.prepared.columns().length === 0) {
      const { changes, lastInsertRowid } = this.prepared.run(...given);
      return { changes: Number(changes), lastInsertRowId: Number(lastInsertRowid), firstRowValues: [] };
    }
    const [first = [], ...rest] = this.prepared.all(...given) as unknown[];
    this.#rows = rest;
    return { changes: 0, lastInsertRowId: 0, firstRowValues: first };
  }
  async getAllAsync() {
    return this.#rows;
  }
  async stepAsync() {
    return this.#rows.shift() ?? null;
  }
  async resetAsync() {
    this.#rows = [];
  }
  async getColumnNamesAsync() {
    return this.prepared.columns().map(({ name }) => name);
  }
  async finalizeAsync() {}
}

type Request = { headers: [string, string][]; method: string; redirect: RequestRedirect };

/** Sends every request to the local server, whatever its address. */
function createFetch(serverUrl: string): Members {
  class NativeResponse extends SharedObject {
    answer!: Response;
    _rawHeaders: [string, string][] = [];
    status = 0;
    url = "";
    arrayBuffer = () => this.answer.arrayBuffer();
    text = () => this.answer.text();
    startStreaming = async () => new Uint8Array(await this.answer.arrayBuffer());
  }
  class NativeRequest extends SharedObject {
    readonly #cut = new AbortController();
    constructor(readonly response: NativeResponse) {
      super();
    }
    async start(url: string, request: Request, body: Uint8Array<ArrayBuffer> | null) {
      const { pathname, search } = new URL(url);
      const answer = await fetch(serverUrl + pathname + search, { ...request, body, signal: this.#cut.signal });
      Object.assign(this.response, { answer, _rawHeaders: [...answer.headers], status: answer.status, url });
    }
    cancel() {
      this.#cut.abort();
    }
  }
  return { NativeRequest, NativeResponse };
}
