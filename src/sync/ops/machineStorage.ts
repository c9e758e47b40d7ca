/**
 * What takes up a computer's disk and can go. The machine plans a clean-up and shows the plan; it is carried out only when
 * the very same plan comes back.
 */
import { z } from 'zod';
import { type RpcTarget, rpcCall } from '@/rpc/client';
import { listOf } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { readAnswer, throwIfRefused } from './envelope';

const bytes = z.number().catch(0);
const issues = z.array(z.unknown()).catch([]);
const PlanSchema = z.object({
  planId: z.union([z.string(), z.number()]),
  planIssuedAtMs: z.number(),
  /** What could not be looked at, and so is kept. */
  warnings: issues,
});

const CleanupPreviewSchema = PlanSchema.extend({
  freeBytes: bytes,
  managedBytes: bytes,
  cleanableBytes: bytes,
  budgetBytes: bytes,
  lowDisk: z.boolean().catch(false),
  categories: listOf(
    z.object({ id: z.string(), bytes, cleanableBytes: bytes, protected: z.boolean().catch(false) }),
  ),
});

const OutcomeSchema = z.object({
  deletedLogicalBytes: bytes,
  /** Less than what was deleted where files shared their place on the disk. */
  observedFreeSpaceIncreaseBytes: bytes,
  failures: issues,
});

/** It also describes what is left to clean. */
const CleanupResultSchema = CleanupPreviewSchema.extend(OutcomeSchema.shape);

const LegacyPreviewSchema = PlanSchema.extend({
  totalBytes: bytes,
  reclaimableBytes: bytes,
  categories: listOf(
    z.object({
      id: z.string(),
      bytes,
      reclaimableBytes: bytes,
      /** Kept, because what they hold was found nowhere else. */
      protectedItems: z.number().catch(0),
    }),
  ),
});

export type CleanupPreview = z.infer<typeof CleanupPreviewSchema>;
export type CleanupResult = z.infer<typeof CleanupResultSchema>;
export type LegacyPreview = z.infer<typeof LegacyPreviewSchema>;
export type LegacyReclaimResult = z.infer<typeof OutcomeSchema>;

type Plan = Pick<z.infer<typeof PlanSchema>, 'planId' | 'planIssuedAtMs'>;

export const previewCleanup = (target: RpcTarget): Promise<CleanupPreview> =>
  ask(target, 'disk-cleanup-preview', {}, CleanupPreviewSchema);

export const runCleanup = (target: RpcTarget, plan: Plan): Promise<CleanupResult> =>
  ask(target, 'disk-cleanup-run', confirmed(plan), CleanupResultSchema);

/** Copies that a migration has left behind. */
export const previewLegacyData = (target: RpcTarget): Promise<LegacyPreview> =>
  ask(target, 'legacy-data-preview', {}, LegacyPreviewSchema);

export const reclaimLegacyData = (target: RpcTarget, plan: Plan): Promise<LegacyReclaimResult> =>
  ask(target, 'legacy-data-reclaim', confirmed(plan), OutcomeSchema);

const confirmed = ({ planId, planIssuedAtMs }: Plan) => ({ planId, planIssuedAtMs, confirm: true });

async function ask<Schema extends z.ZodType>(
  target: RpcTarget,
  method: string,
  params: RpcParams,
  schema: Schema,
): Promise<z.infer<Schema>> {
  const answer = throwIfRefused(readAnswer(await rpcCall(method, params, target)), `${method} failed`);
  const { success, data } = schema.safeParse(answer);
  if (!success) throw new Error(`${method}: unreadable answer`);
  return data;
}
