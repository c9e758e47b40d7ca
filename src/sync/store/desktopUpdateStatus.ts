/** The state of the desktop app's own update, and which part of it needs the user's attention. */
import { z } from 'zod';
import { lenient, optionalText } from '@/utils/lenient';

const InstallBlockedSchema = z.object({ reason: z.string().catch(''), bundlePath: z.string().catch('') });

const ApplyFailureSchema = z.object({
  expectedVersion: z.string().catch(''),
  actualVersion: z.string().catch(''),
  reason: z.string().catch(''),
  atMs: z.number().catch(0),
});

const DesktopUpdateCheckSchema = z.object({
  available: z.boolean().catch(false),
  version: optionalText,
  notes: optionalText,
  installBlocked: lenient(InstallBlockedSchema),
  lastApplyFailure: lenient(ApplyFailureSchema),
});

/** The desktop host's answer to a check for updates. */
export type DesktopUpdateCheck = z.infer<typeof DesktopUpdateCheckSchema>;

/** The app runs from a place where it can't replace itself. */
export type InstallBlocked = z.infer<typeof InstallBlockedSchema>;

/** The last restart did not start the expected version. */
export type ApplyFailure = z.infer<typeof ApplyFailureSchema>;

export type DesktopUpdateStatus = {
  available: boolean;
  version?: string;
  notes?: string;
  installBlocked?: InstallBlocked;
  applyFailure?: ApplyFailure;
  downloading?: boolean;
  /** Per cent; `DOWNLOADED` only once the download has ended. */
  progress?: number;
};

export type UpdateAttention =
  | { kind: 'none' }
  | { kind: 'install-blocked'; blocked: InstallBlocked }
  | { kind: 'not-applied'; failure: ApplyFailure; retryVersion: string | null }
  | { kind: 'available'; version: string | null };

export const DOWNLOADED = 100;

export function statusFromCheck(answer: unknown): DesktopUpdateStatus | null {
  const check: DesktopUpdateCheck | undefined = DesktopUpdateCheckSchema.safeParse(answer).data;
  if (!check) return null;
  const { available, version, notes, installBlocked, lastApplyFailure: applyFailure } = check;
  if (installBlocked) return { available: false, installBlocked };
  if (available) return { available, version, notes, applyFailure };
  return applyFailure ? { available, applyFailure } : null;
}

export function desktopUpdateAttention(status: DesktopUpdateStatus | null): UpdateAttention {
  if (!status) return { kind: 'none' };
  const { available, version = null, installBlocked, applyFailure, downloading, progress } = status;
  if (installBlocked) return { kind: 'install-blocked', blocked: installBlocked };
  if (applyFailure && !downloading && progress !== DOWNLOADED) {
    return { kind: 'not-applied', failure: applyFailure, retryVersion: available ? version : null };
  }
  return available ? { kind: 'available', version } : { kind: 'none' };
}

export function hasDesktopUpdateAttention(status: DesktopUpdateStatus | null): boolean {
  return desktopUpdateAttention(status).kind !== 'none';
}

/** Identifies a problem for which the dialog opens by itself, once. Null for an update that is merely available. */
export function autoShowKey(status: DesktopUpdateStatus | null): string | null {
  const attention = desktopUpdateAttention(status);
  switch (attention.kind) {
    case 'install-blocked':
      return `blocked:${attention.blocked.reason}:${attention.blocked.bundlePath}`;
    case 'not-applied':
      return `not-applied:${attention.failure.expectedVersion}:${attention.failure.atMs}`;
    case 'available':
    case 'none':
      return null;
  }
}
