/*
 * Stores an account's skins and the one look it wears, and publishes files under the digest of
 * their content. Skins and the selection are ledger records, while published files sit in a map
 * that belongs to the server. Wearing a skin copies its project into the selection, so a later
 * change of the skin doesn't reach the worn look by itself. The revision ties the two together:
 * applying and certifying compare it as a decimal string.
 */
import { Code } from "@connectrpc/connect";
import { versionedSkinProject } from "@/skins/project/format";
import { presentationContractVersion } from "@/slots/contractVersion";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { sha256, type Account, type StoredFile } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import type { Records } from "../records";
import { publishSettings } from "./clientSettings";

type Skin = Records["ui_skins"];
type Selection = Records["ui_skin_selection"];

/** What the server has published for everyone: files that never change, by the digest of their content. */
const published = keptWith((_server: Companion) => new Map<string, StoredFile>());

/**
 * The digest is the key, so publishing the same bytes again lands on the same entry. The result is
 * what others need to refer to the file, as publishPresetCatalog does in the settings.
 */
export function publishFile(server: Companion, mimeType: string, content: Uint8Array) {
  const digest = sha256(content);
  published(server).set(digest, { mimeType, content });
  return { sha256: digest, bytes: content.length, mimeType };
}

/** Makes this catalog of presets the current one. */
export function publishPresetCatalog(server: Companion, catalog: object): void {
  const file = publishFile(server, "application/json", Buffer.from(JSON.stringify(catalog)));
  const { sha256, bytes, mimeType } = file;
  publishSettings(server, { version_assets: { catalog: { sha256, bytes: String(bytes), mime_type: mimeType } } });
}

const noSkin = () => refusal("skinStudio.notFound", Code.NotFound);

export function requireSkin(account: Account, skinId: string): Skin {
  const skin = account.ledger.find("ui_skins", skinId);
  if (!skin) throw noSkin();
  return skin;
}

/** Stores changes of a skin. Only a saved draft also brings a new `revision`. */
export function changeSkin(account: Account, skin: Skin, values: Partial<Skin>): Skin {
  // Builds a new record and leaves `skin` as it was, so a caller that needs the stored state must
  // use the result. The time comes last and wins over one in `values`.
  const changed = { ...skin, ...values, updated_at: Date.now() };
  account.change((write) => write.put("ui_skins", changed));
  return changed;
}

/**
 * The account's id is the record's id, so an account has one selection, which each new choice
 * replaces.
 */
export function select(account: Account, selection: Omit<Selection, "id">): void {
  account.change((write) => write.put("ui_skin_selection", { id: account.id, ...selection }));
}

/** Makes the account wear a skin that replaces these files of the built-in look, unchecked. Gives its id. */
export function wearSkin(server: Companion, account: Account, name: string, files: Record<string, string>): string {
  // Files given by the caller come last, so they win over built-in files of the same path.
  const project = { entry: "skin.tsx", files: { ...presentationSource.files, ...files } };
  const skin: Skin = {
    id: server.newId(),
    name,
    project_json: versionedSkinProject(project, presentationContractVersion),
    revision: "1",
    valid: true,
    updated_at: Date.now(),
    requested_environments_json: "[]",
  };
  account.change((write) => write.put("ui_skins", skin));
  select(account, { skin_id: skin.id, revision: skin.revision, project_json: skin.project_json });
  return skin.id;
}

/**
 * What an account wears without a skin of its own, chosen as "system" or after the worn skin is
 * deleted.
 */
const systemLook = { skin_id: "system", revision: "0", project_json: "" };

export const toMessage = (skin: Skin) => ({
  id: skin.id,
  name: skin.name,
  projectJson: skin.project_json,
  revision: BigInt(skin.revision),
  valid: skin.valid,
  updatedAt: BigInt(skin.updated_at),
});

export const skins: Feature = {
  publicFiles: {
    "version-assets": (digest, { server }) => published(server).get(digest),
  },
  calls: {
    createSkin({ sourceProjectJson, name }, { server, account }) {
      const skin: Skin = {
        id: server.newId(),
        name,
        project_json: sourceProjectJson,
        revision: "1",
        valid: true,
        updated_at: Date.now(),
        requested_environments_json: "[]",
      };
      account.change((write) => write.put("ui_skins", skin));
      return toMessage(skin);
    },
    updateSkin({ skinId, name }, { account }) {
      changeSkin(account, requireSkin(account, skinId), { name });
      return {};
    },
    deleteSkin({ skinId }, { account }) {
      requireSkin(account, skinId);
      account.change((write) => write.remove("ui_skins", skinId));
      // The selection has its own copy of the project and would outlast the skin, so a worn skin
      // gives way to the system look.
      if (account.ledger.find("ui_skin_selection", account.id)?.skin_id === skinId) select(account, systemLook);
      return {};
    },
    applySkin({ skinId, revision, presetReleaseSha }, { server, account }) {
      // A preset's id has its kind in front: "preset:dawn" gives the kind "preset" and the preset
      // "dawn". An id with neither known prefix is looked up whole among the account's skins.
      const [kind, preset] = skinId.split(":");
      if (kind === "system") select(account, systemLook);
      else if (kind === "preset") {
        // A preset can be applied only from a published release. Its size and type are taken from
        // the stored file, not from the request.
        const release = published(server).get(presetReleaseSha);
        if (!release) throw noSkin();
        const presetRelease = { sha256: presetReleaseSha, bytes: release.content.length, mimeType: release.mimeType };
        const project = { preset, presetRelease, presentationVersion: presentationContractVersion };
        select(account, { skin_id: skinId, revision: String(revision), project_json: JSON.stringify(project) });
      } else {
        const skin = requireSkin(account, skinId);
        // The device must name the revision that is stored now, or it would wear a project other
        // than the one it asked for.
        if (skin.revision !== String(revision)) throw refusal("skinStudio.revisionChanged", Code.FailedPrecondition);
        select(account, { skin_id: skinId, revision: skin.revision, project_json: skin.project_json });
      }
      return {};
    },
    certifySkinCompatibility({ skinId, revision, projectJson, appliedSnapshot }, { account }) {
      // A missing record has no revision and so never matches.
      const isMeant = (record?: { revision: string }) => record?.revision === String(revision);
      const skin = account.ledger.find("ui_skins", skinId);
      // The revision stays the same here, so a selection of this revision still matches below. A
      // skin that has moved on is passed over without an error.
      if (skin && isMeant(skin)) changeSkin(account, skin, { project_json: projectJson, valid: true });
      const selection = account.ledger.find("ui_skin_selection", account.id);
      // The worn copy is changed separately, and only if it is still this skin at this revision.
      if (appliedSnapshot && selection?.skin_id === skinId && isMeant(selection)) {
        select(account, { ...selection, project_json: projectJson });
      }
      return {};
    },
  },
};
