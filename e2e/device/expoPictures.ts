import { randomUUID } from "node:crypto";
import { copyFileSync, existsSync, mkdirSync, readFileSync } from "node:fs";
import { join, resolve } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { SharedObject, SharedRef } from "./expoObjects";
import type { Members } from "./standIn";

type Packaged = { httpServerLocation: string; name: string; fileHashes: [string] };

/** Finds packaged files by their resource names, which a release uses in place of addresses. */
function readResources(bundle: string): Map<string, string> {
  const exported = resolve(bundle, "../../../../..");
  const records = readFileSync(bundle, "utf8").matchAll(/registerAsset\((\{\s*"__packager_asset"[^}]*\})\)/g);
  return new Map(
    [...records].map(([, record]) => {
      const { httpServerLocation, name, fileHashes } = JSON.parse(record!) as Packaged;
      const words = `${httpServerLocation}/${name}`.slice(1).toLowerCase().replaceAll("/", "_").replace(/\W/g, "");
      return [words.replace(/^assets_/, ""), join(exported, "assets", fileHashes[0])];
    }),
  );
}

const SIZE = { width: 1080, height: 2340 };

/**
 * Copies packaged files out of the package, and opens pictures from files. Pictures are never really resized or
 * cropped.
 */
export function createPictureModules(bundle: string, folder: string): Record<string, Members> {
  const resources = readResources(bundle);

  class Picture extends SharedRef {
    width = SIZE.width;
    height = SIZE.height;
    constructor(readonly source: string) {
      super();
    }
    async saveAsync({ base64 }: { base64?: boolean }) {
      const path = join(folder, "cache", randomUUID());
      copyFileSync(this.source, path);
      return { uri: pathToFileURL(path).href, ...SIZE, base64: base64 && readFileSync(path, "base64") };
    }
  }

  class Context extends SharedObject {
    constructor(readonly address: string) {
      super();
    }
    resize() {}
    crop() {}
    async renderAsync() {
      const path = this.address.startsWith("file:") ? fileURLToPath(this.address) : "";
      if (!existsSync(path)) throw new Error(`Could not load the image from ${this.address}`);
      return new Picture(path);
    }
  }

  return {
    ExpoImageManipulator: { manipulate: (address: string) => new Context(address) },
    ExpoAsset: {
      async downloadAsync(address: string, hash: string | null, type: string) {
        if (address.startsWith("file:")) return address;
        const source = resources.get(address);
        if (!source) throw new Error(`Unable to download asset from url: ${address}`);
        const path = join(folder, "cache", `ExponentAsset-${hash ?? address}.${type}`);
        mkdirSync(join(folder, "cache"), { recursive: true });
        copyFileSync(source, path);
        return pathToFileURL(path).href;
      },
    },
  };
}
