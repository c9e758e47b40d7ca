/** How freely an agent may act in a session: the four modes offered for every agent, and the fold onto them. */
import { z } from 'zod';

export const NORVO_PERMISSION_MODES = ['default', 'acceptEdits', 'plan', 'bypassPermissions'] as const;

export type PermissionMode = (typeof NORVO_PERMISSION_MODES)[number];

/** Older and vendor-specific names end here, so that none reaches a screen or a machine as it came. */
export function foldPermissionMode(mode: string | null | undefined): PermissionMode {
  if (mode === 'read-only') return 'plan';
  return NORVO_PERMISSION_MODES.find((offered) => offered === mode) ?? 'default';
}

export const PermissionModeSchema = z.string().transform(foldPermissionMode);
