/** What the embedded Android host offers on the phone itself: its phone-use controls and local file actions. */
import { callPhoneUse } from './androidHost';
import { norvoPhoneUseModule } from './norvoPhoneUse';

/** The host may send more than these. */
export type PhoneUseStatus = {
  hostRunning?: boolean;
  /** A `displayId` above 0 means that the background display exists. */
  platform?: { attached?: boolean; displayId?: number };
  accessibilityConnected?: boolean;
  batteryOptimizationExempt?: boolean;
  overlayEnabled?: boolean;
  authStatus?: { accountAuthenticated?: boolean; machineId?: string };
  localHostInfo?: { machineId?: string; host?: string };
};

export type PhoneUseBootstrap = {
  ok: boolean;
  appliedCapabilities?: string[];
  userGuidance?: string;
  lastError?: string;
  error?: string;
};

export type PhoneUseRevocation = { ok?: boolean; error?: string; permissionResult?: string };

/**
 * The bootstrap and the revocation resolve to this without the native module, so their callers
 * read `ok` and `error` there instead of catching a rejection.
 */
const NOT_ON_ANDROID = { ok: false, error: 'Not on Android' };

/**
 * The host answers with JSON text, which is parsed inside the call. Text that doesn't parse
 * rejects, and so does an answer that takes longer than the 15 seconds of `callPhoneUse`.
 */
export function bootstrapAndroidPhoneUseOnDevice(): Promise<PhoneUseBootstrap> {
  return callPhoneUse<PhoneUseBootstrap>(
    'bootstrapOnDevice',
    async (module) => JSON.parse(await module.bootstrapOnDevice()),
    NOT_ON_ANDROID,
  );
}

/**
 * Resolves to null without the native module. A late answer or unreadable text rejects instead, so
 * callers have to handle both.
 */
export function getAndroidPhoneUseStatus(): Promise<PhoneUseStatus | null> {
  return callPhoneUse<PhoneUseStatus | null>(
    'getStatus',
    async (module) => JSON.parse(await module.getStatus()),
    null,
  );
}

/**
 * The parsed answer isn't checked against the type, so any of its fields may be absent.
 */
export function revokeAndroidPhoneUsePermissionsOnDevice(): Promise<PhoneUseRevocation> {
  return callPhoneUse<PhoneUseRevocation>(
    'revokePermissionsOnDevice',
    async (module) => JSON.parse(await module.revokePermissionsOnDevice()),
    NOT_ON_ANDROID,
  );
}

/** Switches the floating capsule that shows the background status. No deadline: a person may have to agree. */
export async function setAndroidPhoneUseOverlayEnabled(enabled: boolean): Promise<unknown> {
  const module = norvoPhoneUseModule();
  return module ? module.setOverlayEnabled(enabled) : false;
}

/**
 * Resolves to false without the module. With it, the module's answer passes through unchanged and
 * without a deadline.
 */
export async function openAndroidPhoneUseConsole(): Promise<unknown> {
  const module = norvoPhoneUseModule();
  return module ? module.openConsole() : false;
}

/**
 * Rejects when the module is missing or lacks this method, since a neutral answer would look as if
 * the file had been opened.
 */
export async function openAndroidLocalFile(path: string, mediaType: string): Promise<void> {
  const module = norvoPhoneUseModule();
  if (!module?.openLocalFile) throw unavailable('openLocalFile');
  await module.openLocalFile(path, mediaType);
}

/**
 * Passes the module's answer on, unlike opening and sharing, which resolve to nothing.
 */
export async function saveAndroidLocalFileToDownloads(path: string, mediaType: string): Promise<unknown> {
  const module = norvoPhoneUseModule();
  if (!module?.saveLocalFileToDownloads) throw unavailable('saveLocalFileToDownloads');
  return module.saveLocalFileToDownloads(path, mediaType);
}

export async function shareAndroidLocalFile(path: string, mediaType: string): Promise<void> {
  const module = norvoPhoneUseModule();
  if (!module?.shareLocalFile) throw unavailable('shareLocalFile');
  await module.shareLocalFile(path, mediaType);
}

/**
 * Returns the error instead of throwing it: the `throw` at the call lets TypeScript know that the
 * optional method exists afterwards.
 */
function unavailable(operation: string): Error {
  return new Error(`NorvoPhoneUse.${operation} unavailable`);
}
