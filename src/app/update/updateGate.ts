import { isNewerOTAVersion, otaVersionFromManifest } from "@/core/settings/clientIdentity";
import { textOf, isRecord } from "@/core/shared/json";
import type { OTASelection } from "@/core/update/otaSelection";
import type { Clock, Timer } from "@/platform/clock";
import type { UpdateOffer, Updates } from "@/platform/updates";
import type { DownloadPlan } from "./downloadPlan";

const ENTRY_TIMEOUT_MS = 10_000;
const RELOAD_TIMEOUT_MS = 8_000;
const RETRY_AFTER_MS = [15_000, 30_000, 60_000];
const LONG_RETRY_MS = 300_000;

export type UpdateStage = "checking" | "preparing" | "awaitingConsent" | "downloading" | "applying";
export type UpdateError = "download" | "size" | "reload" | "reloadStalled";
type Mode = "startup" | "resume" | "retry" | "manual";
/** The current step, to tell later which one has failed. */
type Progress = { step: "check" | "size" | "download" };

export interface UpdateRecord {
  /** The app stays closed behind the update screen. */
  blocking: boolean;
  /** The user has been let in at least once. */
  hasEntered: boolean;
  updateVisible: boolean;
  updateStage: UpdateStage;
  error: UpdateError | undefined;
  busy: boolean;
  downloadBytes: number | undefined;
}

interface UpdateGateOptions {
  service: Updates;
  clock: Clock;
  buildConfig: unknown;
  /** The colours of the screen that covers the restart. */
  screen(): { backgroundColor: string; spinnerColor: string };
  planDownload(manifest: unknown): Promise<DownloadPlan>;
  withSelection(work: (selection: OTASelection) => Promise<void>): Promise<void>;
  exitApp(): void;
}

const idOf = (manifest: unknown) => (isRecord(manifest) ? textOf(manifest.id) : "");

/**
 * Decides whether a newer update must be installed before the user may go on, and leads through it: check, size, consent,
 * download, restart. Whatever fails before the update screen is up lets the user in.
 */
export class UpdateGate {
  record: UpdateRecord;
  private readonly listeners = new Set<() => void>();
  private appActive = false;
  private mounted = false;
  private updateRaised = false;
  private plan: DownloadPlan | undefined;
  private consentedIdentity: string | undefined;
  private awaitingConsent = false;
  private readyToApply = false;
  private reloading = false;
  private reloadFailed = false;
  private inFlight: Promise<void> | undefined;
  private failureCount = 0;
  private nextRetryAt = 0;
  private entryTimer: Timer | undefined;
  private reloadTimer: Timer | undefined;
  private retryTimer: Timer | undefined;
  private hasBeenActive = false;
  private wasInBackground = false;

  constructor(private readonly options: UpdateGateOptions) {
    const { isEnabled } = options.service;
    this.record = {
      blocking: isEnabled,
      hasEntered: !isEnabled,
      updateVisible: false,
      updateStage: "checking",
      error: undefined,
      busy: false,
      downloadBytes: undefined,
    };
  }

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  start(appActive: boolean): void {
    this.mounted = true;
    this.appActive = appActive;
    this.hasBeenActive = appActive;
    void this.pass("startup");
  }

  setAppActive(active: boolean): void {
    this.appActive = active;
    const { clock } = this.options;
    if (!active) {
      this.wasInBackground = true;
      clock.clearTimeout(this.retryTimer);
      return;
    }
    if (!this.hasBeenActive) this.start(true);
    else if (this.wasInBackground || this.readyToApply) void this.pass("resume");
    this.wasInBackground = false;
    this.scheduleRetry();
  }

  stop(): void {
    this.mounted = false;
    for (const timer of [this.entryTimer, this.reloadTimer, this.retryTimer]) this.options.clock.clearTimeout(timer);
  }

  readonly retryUpdate = () => void this.pass("retry");
  readonly applyUpdate = () => void this.pass("manual");

  readonly confirmDownload = () => {
    if (this.inFlight || !this.plan) return;
    this.consentedIdentity = this.plan.identity;
    this.awaitingConsent = false;
    void this.pass("manual");
  };

  readonly deferDownload = () => {
    if (this.inFlight || !this.awaitingConsent) return;
    this.consentedIdentity = undefined;
    this.options.exitApp();
  };

  private change(change: Partial<UpdateRecord>): void {
    if (!this.mounted) return;
    this.record = { ...this.record, ...change };
    this.listeners.forEach((listener) => listener());
  }

  private raise(updateStage: UpdateStage): void {
    this.updateRaised = true;
    this.options.clock.clearTimeout(this.entryTimer);
    this.change({ blocking: true, updateVisible: true, updateStage, error: undefined });
  }

  private enter(): void {
    this.options.clock.clearTimeout(this.entryTimer);
    if (this.updateRaised) return;
    this.change({ blocking: false, hasEntered: true, updateVisible: false, error: undefined });
  }

  private pass(mode: Mode): Promise<void> {
    const { service, clock } = this.options;
    if (!service.isEnabled || !this.mounted || !this.appActive) return Promise.resolve();
    const isAskedFor = mode === "manual" || mode === "retry";
    if (this.awaitingConsent && !isAskedFor) return Promise.resolve();
    if (mode === "manual" && !this.updateRaised) this.raise("checking");
    if (this.inFlight) return this.inFlight;
    if (this.reloading || (this.reloadFailed && mode !== "retry")) return Promise.resolve();
    const isResting = this.updateRaised && !this.readyToApply && clock.now() < this.nextRetryAt;
    if (mode === "resume" && isResting) return Promise.resolve();
    if (this.failureCount > 3) this.failureCount = 0;
    this.change({ busy: true, error: undefined });
    if (mode === "startup" && !this.updateRaised) {
      this.entryTimer = clock.setTimeout(() => this.enter(), ENTRY_TIMEOUT_MS);
    }

    const running = this.run(mode).then(() => {
      if (this.inFlight === running) this.inFlight = undefined;
      this.change({ busy: false });
      this.scheduleRetry();
    });
    this.inFlight = running;
    return running;
  }

  private async run(mode: Mode): Promise<void> {
    const { clock, withSelection } = this.options;
    const startedAt = clock.now();
    const progress: Progress = { step: "check" };
    try {
      await withSelection((selection) => this.update(selection, progress));
      this.failureCount = 0;
      this.nextRetryAt = 0;
    } catch (error) {
      const { step } = progress;
      console.warn(`[OstrelOTA] ${step}-failed`, { mode, elapsedMs: clock.now() - startedAt }, error);
      if (this.updateRaised) this.change({ error: step === "size" ? "size" : "download" });
      this.nextRetryAt = clock.now() + (RETRY_AFTER_MS[this.failureCount] ?? LONG_RETRY_MS);
      this.failureCount++;
    }
    this.enter();
  }

  private async update(selection: OTASelection, progress: Progress): Promise<void> {
    const { service, planDownload } = this.options;
    if (!this.mounted) return;
    const isAcceptable = (offer: UpdateOffer) =>
      offer.kind === "rollback" ? selection.version === undefined : this.accepts(offer.manifest, selection);

    const { pending } = service.progress();
    if (!selection.debug && pending && !this.readyToApply) this.readyToApply = isAcceptable(pending);
    if (this.readyToApply) return this.restart();
    if (this.updateRaised) this.raise("checking");

    const offer = await service.check();
    if (!this.mounted) return;
    if (!offer || !isAcceptable(offer)) {
      this.updateRaised = false;
      this.plan = undefined;
      this.consentedIdentity = undefined;
      this.awaitingConsent = false;
      return;
    }
    if (offer.kind === "new") {
      const identity = idOf(offer.manifest);
      if (!identity || identity !== this.plan?.identity) {
        this.consentedIdentity = undefined;
        this.awaitingConsent = false;
        this.raise("preparing");
        progress.step = "size";
        this.plan = await planDownload(offer.manifest);
        if (!this.mounted) return;
        this.change({ downloadBytes: this.plan.bytes });
      }
      if (this.consentedIdentity !== this.plan.identity) {
        this.awaitingConsent = true;
        this.raise("awaitingConsent");
        return;
      }
    }

    this.awaitingConsent = false;
    this.raise("downloading");
    progress.step = "download";
    const fetched = await service.fetch();
    if (!this.mounted) return;
    if (!fetched || !isAcceptable(fetched)) throw new Error("OTA fetch did not return a compatible update");
    if (fetched.kind === "new" && idOf(fetched.manifest) !== this.consentedIdentity) {
      this.plan = undefined;
      this.consentedIdentity = undefined;
      throw new Error("OTA target changed during download");
    }
    this.readyToApply = true;
    this.raise("applying");
    return this.restart();
  }

  private accepts(manifest: unknown, { debug, version: selected, channelChanged }: OTASelection): boolean {
    const { service, buildConfig } = this.options;
    const [running, embedded] = [otaVersionFromManifest(service.manifest), otaVersionFromManifest(buildConfig)];
    if (!debug) return isNewerOTAVersion(manifest, Math.max(running, embedded));
    const version = otaVersionFromManifest(manifest);
    const isOther = channelChanged || version !== (running || embedded);
    return version > 0 && isOther && (selected === undefined || version === selected);
  }

  private async restart(): Promise<void> {
    const { service, clock, screen } = this.options;
    if (!this.appActive) return;
    this.reloading = true;
    this.reloadFailed = false;
    this.raise("applying");
    this.reloadTimer = clock.setTimeout(() => {
      this.reloading = false;
      this.reloadFailed = true;
      console.warn("[OstrelOTA] reload-timeout");
      this.change({ error: "reloadStalled" });
    }, RELOAD_TIMEOUT_MS);
    try {
      await service.reload(screen());
    } catch (error) {
      clock.clearTimeout(this.reloadTimer);
      this.reloading = false;
      this.reloadFailed = true;
      console.warn("[OstrelOTA] reload-failed", error);
      this.change({ error: "reload" });
    }
  }

  private scheduleRetry(): void {
    const { service, clock } = this.options;
    clock.clearTimeout(this.retryTimer);
    const isIdle = !this.awaitingConsent && !this.inFlight && !this.reloading && !this.reloadFailed;
    if (!service.isEnabled || !this.mounted || !this.appActive || this.failureCount === 0 || !isIdle) return;
    // Once the user is in the app, retries end with the fourth failure. They start again when the user next returns to
    // the app.
    if (!this.updateRaised && this.failureCount > 3) return;
    this.retryTimer = clock.setTimeout(() => void this.pass("retry"), Math.max(0, this.nextRetryAt - clock.now()));
  }
}
