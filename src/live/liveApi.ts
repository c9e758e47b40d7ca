/** The contacts that the machine which serves calls keeps. */
import { z } from 'zod';
import { readAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import { lenient, optionalNumber, readRows } from '@/utils/lenient';
import { callLive, liveRoute, resolveLiveMachine } from './liveRoute';

const LiveContactSchema = z.looseObject({
  id: z.string(),
  name: z.string(),
  /** The start in epoch milliseconds, the length in whole seconds. */
  lastCall: lenient(z.object({ startedAt: z.number(), durationSecs: z.number() })),
  pendingReports: optionalNumber,
});

export type LiveContact = z.infer<typeof LiveContactSchema>;

async function ask(method: string, params: Readonly<Record<string, unknown>>): Promise<unknown> {
  const answer = readAnswer(await callLive(liveRoute(resolveLiveMachine()), method, params));
  return unwrapOrThrow(answer, `${method} failed`).data;
}

export const liveApi = {
  contacts: async (): Promise<LiveContact[]> => readRows(await ask('live-contacts', {}), LiveContactSchema),
  history: (contactId: string, limit = 50) => ask('live-contact-history', { contactId, limit }),
  upsertContact: (contact: Readonly<Record<string, unknown>>) => ask('live-contact-upsert', contact),
};
