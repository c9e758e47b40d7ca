/** Decides how the app starts, and what remains after a failed start. */
import type { AuthCredentials } from '@/auth/credentials';

export type BootMode = 'cloud-restore' | 'local-mode' | 'no-sync';

export type StartupFailureOutcome = {
  credentials: AuthCredentials | null;
  localMode: boolean;
  /** The user is signed in, but the sync engine may not have started. */
  degraded: boolean;
};

const STARTUP_FAILURE_LOG_PREFIX = '[startup] initialization FAILED';

export function resolveBootMode(facts: {
  hasCredentials: boolean;
  cloudSync: boolean;
  localModeEligible: boolean;
}): BootMode {
  if (facts.hasCredentials && facts.cloudSync) return 'cloud-restore';
  return facts.localModeEligible ? 'local-mode' : 'no-sync';
}

export function isLocalModeBoot(mode: BootMode): boolean {
  return mode === 'local-mode';
}

export function resolveStartupFailure(reached: {
  credentials: AuthCredentials | null;
  localMode: boolean;
}): StartupFailureOutcome {
  return reached.credentials
    ? { credentials: reached.credentials, localMode: reached.localMode, degraded: true }
    : { credentials: null, localMode: false, degraded: false };
}

/** The caller appends the text of the failure. */
export function startupFailureLogMessage({ degraded }: StartupFailureOutcome): string {
  const consequence = degraded
    ? 'keeping existing credentials; the app is running DEGRADED (sync may not have started)'
    : 'no credentials were loaded, continuing as signed out';
  return `${STARTUP_FAILURE_LOG_PREFIX} — ${consequence}. Original error:`;
}
