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
  /** As the server sent it; empty until then. */
  revision: string;
  ready: boolean;
  /**
   * The values come from the server, but perhaps from an earlier start of the app. That's enough to show something, but
   * not to check a text by the content rules.
   */
  isKnown: boolean;
  /** Grows with every reset, so that work begun earlier can notice the reset. */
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

/** Reads each field of an update separately: a field that this version can't read must not make the others fail. */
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

/** Returns "resync" when the update can't be applied to the settings held: the caller must fetch a whole snapshot. */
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
  // Fetching a snapshot again wouldn't help, so its unreadable fields keep their old values. Above all, the content
  // rules must not get lost.
  const kept = Object.fromEntries(unreadable.map((field) => [field, held.values[field]]));
  const base = mode === "snapshot" ? { ...emptySettings(), ...kept } : held.values;
  useClientSettings.setState({ values: { ...base, ...readable }, revision, ready: true, isKnown: true });
  return "applied";
}

/**
 * The settings that the next start uses until the server sends newer ones. The content rules are left out, since
 * outdated ones must not decide about texts.
 */
export function settingsToKeep(): JsonObject {
  const { contentModeration: _, ...values } = useClientSettings.getState().values;
  return toJson(ClientSettingsSchema, createMessage(ClientSettingsSchema, values)) as JsonObject;
}

export function recallClientSettings(items: JsonRecord): void {
  if (useClientSettings.getState().isKnown) return;
  useClientSettings.setState({ values: { ...emptySettings(), ...readSections(items).readable }, isKnown: true });
}

/** Resolves when the content rules have arrived, when the session has ended or when `left` is aborted. */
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

/**
 * Resolves with settings that are good enough to show. Fails with "setting_snapshot_unavailable" when none come in
 * time, and with "setting_session_changed" on a reset.
 */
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
