import { create as createMessage, fromJson, toJson, type JsonObject } from "@bufbuild/protobuf";
import { create } from "zustand";
import { systemClock, type Clock } from "@/platform/clock";
import { ClientSettingsSchema, type ClientSettings as WireSettings } from "../rpc/gen/companion/v1/companion_pb";
import { compareIds } from "../shared/ids";
import type { JsonRecord } from "../shared/json";

const WAIT_MS = 8000;

/** Every section is there, empty until the server fills it; only the content rules can be missing. */
export type ClientSettings = Required<Omit<WireSettings, "contentModeration">> &
  Pick<WireSettings, "contentModeration">;

export interface ClientSettingsUpdate {
  /** "snapshot" (the whole record) or "patch" (only the sections it names). */
  mode: string;
  /** Decimal digits. */
  revision: string;
  /** Of a patch: the revision it builds on. */
  from_revision?: string;
  items?: JsonRecord;
}

interface ClientSettingsState {
  values: ClientSettings;
  /** As received; empty while no copy is held. */
  revision: string;
  ready: boolean;
  /** The values are the server's, though perhaps those of the last session: enough to show, not to let a text pass. */
  isKnown: boolean;
  /** Grows with every reset, so that work begun before it can tell. */
  generation: number;
}

function emptySettings(): ClientSettings {
  const settings = createMessage(ClientSettingsSchema, {
    ostrelBridgeEnabled: false,
    ostrelBridgeHistoryEnabled: false,
  });
  for (const field of ClientSettingsSchema.fields) {
    if (field.fieldKind !== "message" || field.localName === "contentModeration") continue;
    Object.assign(settings, { [field.localName]: createMessage(field.message) });
  }
  return settings as ClientSettings;
}

export const useClientSettings = create<ClientSettingsState>()(() => ({
  values: emptySettings(),
  revision: "",
  ready: false,
  isKnown: false,
  generation: 0,
}));

type Sections = Partial<ClientSettings>;

/** The fields that an update names, each read apart: one that this version can't read must not take the others along. */
function readSections(items: JsonRecord): { readable: Sections; unreadable: (keyof ClientSettings)[] } {
  const readable: Record<string, unknown> = {};
  const unreadable: (keyof ClientSettings)[] = [];
  for (const { name, jsonName, localName } of ClientSettingsSchema.fields) {
    const section = items[name] ?? items[jsonName];
    if (section == null) continue;
    const field = localName as keyof ClientSettings;
    try {
      const item = { [jsonName]: section } as JsonObject;
      readable[field] = fromJson(ClientSettingsSchema, item, { ignoreUnknownFields: true })[field];
    } catch {
      unreadable.push(field);
    }
  }
  if (unreadable.length > 0) console.warn("[client settings] unreadable", unreadable);
  return { readable, unreadable };
}

/** "resync" asks the caller to fetch a whole snapshot: the update doesn't follow on from the copy held. */
export function applyClientSettings(update: ClientSettingsUpdate): "applied" | "ignored" | "resync" {
  const { mode, revision, from_revision: from } = update;
  const items = update.items ?? {};
  if (!/^\d+$/.test(revision) || (mode !== "snapshot" && mode !== "patch")) return "resync";
  const held = useClientSettings.getState();
  if (mode === "patch") {
    if (!held.ready) return "resync";
    if (compareIds(revision, held.revision) <= 0) return "ignored";
    if (from !== held.revision) return "resync";
  }
  const { readable, unreadable } = readSections(items);
  if (mode === "patch" && unreadable.length > 0) return "resync";
  // A snapshot is all there is to have: what can't be read in it stays as it was, the content rules above all.
  const kept = Object.fromEntries(unreadable.map((field) => [field, held.values[field]]));
  const base = mode === "snapshot" ? { ...emptySettings(), ...kept } : held.values;
  useClientSettings.setState({ values: { ...base, ...readable }, revision, ready: true, isKnown: true });
  return "applied";
}

/** What the next start shows until the server has spoken. The content rules must be today's. */
export function settingsToKeep(): JsonObject {
  const { contentModeration: _, ...values } = useClientSettings.getState().values;
  return toJson(ClientSettingsSchema, createMessage(ClientSettingsSchema, values)) as JsonObject;
}

export function recallClientSettings(items: JsonRecord): void {
  if (useClientSettings.getState().isKnown) return;
  useClientSettings.setState({ values: { ...emptySettings(), ...readSections(items).readable }, isKnown: true });
}

/** Settles once the content rules are there, or the session or the wait has ended. */
export function contentRulesArrive(left: AbortSignal): Promise<void> {
  const { generation } = useClientSettings.getState();
  return new Promise((resolve) => {
    const look = (state: ClientSettingsState) => {
      if (!state.ready && state.generation === generation && !left.aborted) return;
      unsubscribe();
      resolve();
    };
    const unsubscribe = useClientSettings.subscribe(look);
    left.addEventListener("abort", () => look(useClientSettings.getState()));
    look(useClientSettings.getState());
  });
}

/** For what is shown. Fails with "setting_snapshot_unavailable" when none comes in time, and with "setting_session_changed" on a reset. */
export function waitForClientSettings(clock: Clock = systemClock): Promise<ClientSettings> {
  const { isKnown, values, generation } = useClientSettings.getState();
  if (isKnown) return Promise.resolve(values);
  return new Promise((resolve, reject) => {
    const stop = () => {
      clock.clearTimeout(timer);
      unsubscribe();
    };
    const unsubscribe = useClientSettings.subscribe((state) => {
      if (state.generation !== generation) {
        stop();
        reject(new Error("setting_session_changed"));
      } else if (state.isKnown) {
        stop();
        resolve(state.values);
      }
    });
    const timer = clock.setTimeout(() => {
      stop();
      reject(new Error("setting_snapshot_unavailable"));
    }, WAIT_MS);
  });
}

export function resetClientSettings(): void {
  useClientSettings.setState(({ generation }) => ({
    values: emptySettings(),
    revision: "",
    ready: false,
    isKnown: false,
    generation: generation + 1,
  }));
}
