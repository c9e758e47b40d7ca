/** The channel on which a machine lets a public page read parts of one conversation. */
import { z } from 'zod';
import { apiSocket } from '@/sync/apiSocket';
import { askMachine, unwrapOrThrow } from '@/sync/ops/envelope';
import { machineOffers } from '@/sync/ops/plugins';
import { PresentationFailure } from '@/text/presentationFailure';
import { isTauri } from '@/utils/tauri';

const BROKER_CAPABILITY = 'public-page-broker-v1';
const RESULT_PERMISSIONS_CAPABILITY = 'public-page-result-permissions-v1';
const NOT_ADMITTED = 'Public page admission failed';

export type PublicPageAddress = { machineId: string; pluginId: string; pageId: string; sessionId: string };

const ProposalSchema = z.object({
  channel: z.string().min(1),
  pluginId: z.string(),
  pageId: z.string(),
  sessionId: z.string(),
  /** The working directory of the conversation's agent. */
  workdir: z.string(),
  proposal: z.object({
    capabilities: z.array(z.string()),
    /** A Unix time in seconds. */
    expiresAt: z.number(),
  }),
  /** The version of the document on the machine, which is sent back unchanged. */
  documentEpoch: z.union([z.string(), z.number()]),
  digest: z.string(),
  html: z.string(),
});

/** The access that the user is asked to allow, and the document that gets it. */
export type PublicPageProposal = z.infer<typeof ProposalSchema>;

type PublicPageRequest = { id: string; method: string; params: unknown };

/** Opens the channel. Only the desktop app can restrict a page to the approved document. */
export async function preparePublicPage({
  machineId,
  ...page
}: PublicPageAddress): Promise<PublicPageProposal> {
  if (!isTauri()) throw new PresentationFailure('publicPage.localHostRequired');
  if (!(await machineOffers(machineId, BROKER_CAPABILITY))) {
    throw new PresentationFailure('publicPage.brokerUnsupported');
  }
  if (!(await machineOffers(machineId, RESULT_PERMISSIONS_CAPABILITY))) {
    throw new PresentationFailure('publicPage.resultPermissionsUnsupported');
  }
  const answer = await askMachine(machineId, 'public-page-prepare', page);
  const { data } = ProposalSchema.safeParse(unwrapOrThrow(answer, NOT_ADMITTED).data);
  if (!data) throw new Error(NOT_ADMITTED);
  return data;
}

export async function approvePublicPage(
  machineId: string,
  { channel, digest, documentEpoch }: PublicPageProposal,
): Promise<boolean> {
  const confirmed = { channel, digest, documentEpoch, confirm: true };
  return (await askMachine(machineId, 'public-page-approve', confirmed)).approved === true;
}

/** Resolves with the answer for the page. */
export function callPublicPage(
  machineId: string,
  channel: string,
  { id, method, params }: PublicPageRequest,
): Promise<unknown> {
  const request = { requestId: id, apiVersion: 1, method, params: params ?? {} };
  return apiSocket.machineRPC(machineId, 'public-page-call', { channel, request });
}

export async function closePublicPage(machineId: string, channel: string): Promise<void> {
  await askMachine(machineId, 'public-page-close', { channel });
}
