import { artifactContent, UI_PROTOCOL_VERSION, type UIArtifact } from "./artifact";
import { evaluate } from "./evaluate";
import { createBorder } from "./sealed";
import { createSkinModules } from "./skinModules";
import { textOfError } from "./textOfError";
import type { UIApplyPhase, UIApplyResult, UIRuntime, UIRuntimeOptions, UISkin, UISurfaceState } from "./types";

type Surface = {
  state?: UISurfaceState;
  /** What the surface goes back to when the skin in use fails. */
  fallback?: UISkin;
  /** The skin in use has yet to be drawn once. */
  onTrial: boolean;
  /** How many presentations are mounted. */
  mounted: number;
  /** The newest load. An older one that ends later changes nothing. */
  load?: object;
};

const resultOf = (
  { version }: UIArtifact,
  phase: UIApplyPhase,
  active: UISkin | undefined,
  error?: string,
): UIApplyResult => ({ version, activeVersion: active?.artifact.version, phase, error });

export function createUIRuntime(options: UIRuntimeOptions): UIRuntime {
  const surfaces = new Map<string, Surface>();
  const listeners = new Set<() => void>();
  const locks = new Set<object>();
  let snapshot = 0;

  function surfaceOf(name: string): Surface {
    const surface = surfaces.get(name) ?? { onTrial: false, mounted: 0 };
    surfaces.set(name, surface);
    return surface;
  }

  function publish(surface: Surface, state: UISurfaceState): void {
    surface.state = state;
    snapshot += 1;
    [...listeners].forEach((listener) => listener());
  }

  /** Puts the pending skin on trial, or publishes what it waits for. */
  function advance(surface: Surface): void {
    const { current, pending, result } = surface.state ?? {};
    if (!pending) return;
    const obstacle = locks.size > 0 ? "waiting_interaction" : surface.mounted === 0 ? "waiting_mount" : undefined;
    const { artifact } = pending;
    if (obstacle) {
      if (result?.phase === obstacle && result.version === artifact.version) return;
      publish(surface, { current, pending, result: resultOf(artifact, obstacle, current) });
      return;
    }
    // A skin that was never drawn, or an earlier copy of the new one, can't be the fallback.
    if (!surface.onTrial && current?.artifact.version !== artifact.version) surface.fallback = current;
    surface.onTrial = true;
    // Every mounted presentation draws the skin at once, each in its own theme. React reports a failure before the
    // drawing reaches the screen, so users never see a skin that fails here.
    publish(surface, { current: pending });
  }

  async function load(artifact: UIArtifact, signal: AbortSignal | undefined, check: () => void): Promise<UISkin> {
    const { definition, modules } = options;
    const fits =
      artifact.protocolVersion === UI_PROTOCOL_VERSION &&
      artifact.definitionId === definition.id &&
      artifact.definitionVersion === definition.version &&
      artifact.surface in definition.surfaces;
    if (!fits) throw new Error("UI_SDK: 客户端协议或宿主契约不兼容");
    const digest = await options.digest(artifactContent(artifact));
    if (digest !== artifact.version) throw new Error("UI_ARTIFACT: 编译产物已损坏");
    check();
    const assets = await Promise.all(
      Object.entries(artifact.assets ?? {}).map(async ([path, asset]) => [
        path,
        await options.resolveAsset(asset, signal),
      ]),
    );
    check();
    let skin: UISkin | undefined;
    const border = createBorder({
      // A skin that failed to load has none of its own here, like the built-in look.
      isOver: () => !skin || surfaceOf(artifact.surface).state?.current !== skin,
      onFault: (fault) => fail(artifact.surface, artifact.version, fault),
    });
    try {
      const exports = evaluate(artifact.javascript, createSkinModules(modules, border), Object.fromEntries(assets));
      skin = { artifact, render: { exports }, seal: border.seal };
      return skin;
    } catch (error) {
      // A skin can throw anything. Callers get an error with a readable message.
      throw new Error(textOfError(error));
    }
  }

  function fail(name: string, version: string, message: string): void {
    const surface = surfaceOf(name);
    const { current, pending } = surface.state ?? {};
    // A skin that fails in ten places at once is taken off only once.
    if (current?.artifact.version !== version) return;
    const { fallback } = surface;
    surface.fallback = undefined;
    surface.onTrial = false;
    publish(surface, {
      current: fallback,
      pending,
      result: resultOf(current.artifact, "rolled_back", fallback, message),
    });
  }

  return {
    definition: options.definition,
    get capabilities() {
      return options.capabilities();
    },

    async receive(artifact, signal) {
      const surface = surfaceOf(artifact.surface);
      const turn = {};
      surface.load = turn;
      // A new artifact replaces the pending skin, even if the new one turns out to be unusable.
      if (surface.state?.pending) surface.state = { ...surface.state, pending: undefined };
      const check = () => {
        if (signal?.aborted || surface.load !== turn) throw new Error("UI_CANCELLED");
      };
      let pending: UISkin;
      try {
        pending = await load(artifact, signal, check);
      } catch (error) {
        check();
        publish(surface, {
          ...surface.state,
          result: resultOf(artifact, "rejected", surface.state?.current, textOfError(error)),
        });
        throw error;
      }
      surface.state = { ...surface.state, pending };
      advance(surface);
    },

    reset() {
      for (const surface of surfaces.values()) {
        const ended = surface.state?.pending ?? surface.state?.current;
        surface.load = undefined;
        surface.fallback = undefined;
        surface.onTrial = false;
        if (!ended) continue;
        publish(surface, { result: resultOf(ended.artifact, "rolled_back", undefined, "UI_RESET: 已恢复系统外观") });
      }
    },

    fail,
    getState: (name) => surfaces.get(name)?.state,
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    getSnapshot: () => snapshot,

    setInteractionLock(owner, locked) {
      if (locked) locks.add(owner);
      else if (locks.delete(owner) && locks.size === 0) {
        // When a menu opens a dialog, the menu releases its lock just before the dialog takes its own. The pending skin
        // must not be put on in between.
        queueMicrotask(() => surfaces.forEach(advance));
      }
    },

    mount(name) {
      const surface = surfaceOf(name);
      surface.mounted += 1;
      advance(surface);
      return () => {
        surface.mounted -= 1;
      };
    },

    confirm(name, skin) {
      const surface = surfaceOf(name);
      const { current, pending } = surface.state ?? {};
      if (!surface.onTrial || current !== skin) return;
      surface.onTrial = false;
      publish(surface, { current, pending, result: resultOf(skin.artifact, "applied", skin) });
    },
  };
}
