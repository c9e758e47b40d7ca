/** Cleans up the machine's disk. Only what a plan has listed can be deleted, and only once that is confirmed. */
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const confirmedPlan = z.object({ planId: z.string(), planIssuedAtMs: z.number(), confirm: z.literal(true) });

export const storageOperations = ({ disk }: MachineParts): Operations => ({
  'disk-cleanup-preview': operation(NO_PARAMS, () => disk.cleanupPreview()),

  'disk-cleanup-run': operation(confirmedPlan, ({ planId }) => {
    const outcome = disk.delete('logs', planId);
    return { ...disk.cleanupPreview(), ...outcome };
  }),

  'legacy-data-preview': operation(NO_PARAMS, () => disk.legacyPreview()),

  'legacy-data-reclaim': operation(confirmedPlan, ({ planId }) => disk.delete('legacy', planId)),
});
