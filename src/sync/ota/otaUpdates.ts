/** Looks for a newer script bundle, downloads it and restarts the app into it. */
import { config } from '@/config/appConfig';
import { withDeadline } from '@/net/abort';
import { otaService } from '@/platform/otaService';
import { elapsedSince } from '@/utils/clock';
import { otaApplyFailedBefore, rememberApplying, settleOtaApplyOnLaunch } from './otaApplyGuardStore';
import {
  NOT_STAGED,
  type OtaStage,
  otaApplyMismatchEvent,
  otaFetchFailedEvent,
  reportOtaEvent,
} from './otaEvents';
import { isMandatoryOtaManifest, manifestUpdateId, otaManifestMessage } from './otaManifest';
import { useOtaStore } from './otaStore';

export const OTA_CHECK_TIMEOUT_MS = 15_000;
export const OTA_FETCH_TIMEOUT_MS = 60_000;
const CHECK_SPACING_MS = 60_000;

/** A build can declare updates while the service is off: screens then offer a check, which finds nothing. */
export const otaEnabled = otaService.enabled || config.mobileOtaEnabled === true;

let running: Promise<boolean> | null = null;
let lastStartedAt = Number.NEGATIVE_INFINITY;

/** Resolves with whether an update is downloaded and waits for a restart. Never fails. */
export async function checkForOtaUpdate({ force = false } = {}): Promise<boolean> {
  if (!otaService.enabled) return false;
  settleLastRestart();
  if (running) return running;
  const now = Date.now();
  if (!force && elapsedSince(lastStartedAt, now) < CHECK_SPACING_MS)
    return useOtaStore.getState().updateAvailable;
  lastStartedAt = now;
  running = runCheck().finally(() => {
    running = null;
  });
  return running;
}

/** Restarts into the downloaded update. Never fails. */
export async function reloadApp(): Promise<void> {
  rememberApplying(useOtaStore.getState().downloadedId);
  try {
    await otaService.restart();
  } catch {
    // The update stays offered, and the next launch takes it anyway.
  }
}

export function useUpdates() {
  const updateAvailable = useOtaStore((state) => state.updateAvailable);
  const isChecking = useOtaStore((state) => state.checking);
  return { otaEnabled, updateAvailable, isChecking, checkForUpdates, reloadApp };
}

function checkForUpdates(): Promise<boolean> {
  return checkForOtaUpdate({ force: true });
}

function settleLastRestart(): void {
  const { runningId } = otaService;
  const expectedId = settleOtaApplyOnLaunch(runningId);
  if (expectedId) void reportOtaEvent(otaApplyMismatchEvent({ expectedId, runningId }));
}

/** How far a check has come, for the report of its failure. */
type Progress = { stage: OtaStage; startedAt: number; updateId: string | null };

async function runCheck(): Promise<boolean> {
  const progress: Progress = { stage: 'check', startedAt: Date.now(), updateId: null };
  useOtaStore.setState({ checking: true, checkFailed: false });
  try {
    return await findAndDownload(progress);
  } catch (error) {
    // A mandatory update stays pending: the user is offered another try.
    reportFailure(progress, error);
    return false;
  } finally {
    useOtaStore.setState({ checking: false });
  }
}

async function findAndDownload(progress: Progress): Promise<boolean> {
  const { getState, setState } = useOtaStore;
  const found = await withDeadline(() => otaService.check(), OTA_CHECK_TIMEOUT_MS, 'Update check');
  const updateId = found.isAvailable ? manifestUpdateId(found.manifest) : null;
  const { updateAvailable, downloadedId } = getState();
  const isDownloaded = updateAvailable && updateId !== null && updateId === downloadedId;
  if (!found.isAvailable || isDownloaded) {
    forgetPendingUpdate();
    return updateAvailable;
  }
  const mandatory = isMandatoryOtaManifest(found.manifest) && !otaApplyFailedBefore(updateId);
  const message = otaManifestMessage(found.manifest);
  if (mandatory) setState({ mandatoryPending: true, message });
  else forgetPendingUpdate();

  progress.stage = 'fetch';
  progress.startedAt = Date.now();
  progress.updateId = updateId;
  const download = await withDeadline(() => otaService.download(), OTA_FETCH_TIMEOUT_MS, 'Update download');
  if (!download.isStaged && !updateAvailable) {
    forgetPendingUpdate();
    reportFailure(progress, NOT_STAGED);
    return false;
  }
  setState({
    updateAvailable: true,
    mandatory,
    mandatoryPending: false,
    message,
    // The guard would count a failure against an update that was never there.
    downloadedId: download.isStaged ? (manifestUpdateId(download.manifest) ?? updateId) : downloadedId,
  });
  return true;
}

function reportFailure({ stage, startedAt, updateId }: Progress, error: unknown): void {
  const { runningId } = otaService;
  const ms = Date.now() - startedAt;
  useOtaStore.setState({ checkFailed: true });
  void reportOtaEvent(otaFetchFailedEvent({ stage, error, ms, updateId, runningId }));
}

/** The publisher has withdrawn or replaced a mandatory update that never arrived; nobody is to wait for it. */
function forgetPendingUpdate(): void {
  useOtaStore.setState((state) =>
    state.mandatoryPending ? { mandatoryPending: false, message: null } : state,
  );
}
