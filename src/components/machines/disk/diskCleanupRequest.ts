/** Asks a persona's agent to help free disk space. */
import { z } from 'zod';
import { apiSocket } from '@/sync/apiSocket';
import { loadSync } from '@/sync/engine/lazySync';
import { buildCleanupRequest, type CleanupCandidate } from '@/sync/machines/cleanupRequest';
import type { DiskPressure } from '@/sync/machines/diskPressure';
import { getCurrentLanguage, t } from '@/text';
import { listOf, optionalText } from '@/utils/lenient';

const CandidatesSchema = z.object({
  candidates: listOf(
    z.object({
      id: z.string(),
      // Anything that isn't clearly the platform's own counts as external, and is deleted only with the
      // user's consent.
      owner: z.enum(['norvo', 'external']).catch('external'),
      path: z.string(),
      bytes: z.number(),
      approximate: z.boolean().catch(false),
      hint: optionalText,
    }),
  ),
});

/** Rejects unless a machine has accepted the message. */
export async function sendDiskCleanupRequest(
  machineId: string,
  threadId: string,
  pressure: DiskPressure,
): Promise<void> {
  const candidates = await readCandidates(machineId);
  const language = getCurrentLanguage().startsWith('zh') ? 'zh' : 'en';
  const { sync } = await loadSync();
  const { accepted } = await sync.sendMessage(threadId, buildCleanupRequest(pressure, candidates, language));
  if (!accepted) throw new Error(t('storage.diskPressureRequestNotTaken'));
}

async function readCandidates(machineId: string): Promise<CleanupCandidate[]> {
  try {
    const answer = await apiSocket.machineRPC(machineId, 'disk-cleanup-candidates', {});
    return CandidatesSchema.parse(answer).candidates;
  } catch {
    // The agent can look at the disk itself.
    return [];
  }
}
