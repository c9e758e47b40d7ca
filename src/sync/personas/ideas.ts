/** What a persona proposes to do. Its machine keeps the ideas, and the user's decisions on them. */
import { z } from 'zod';
import { type RpcTarget, rpcCall } from '@/rpc/client';
import { resolveMachineRpcRoute, routeToRpcTarget } from '@/rpc/machineRoute';
import { t } from '@/text';
import { readRows } from '@/utils/lenient';
import { readAnswer, unwrapOrThrow } from '../ops/envelope';

const text = z.string().catch('');

const IdeaSchema = z.looseObject({
  id: z.string(),
  /** The persona that had the idea. */
  ownerId: text,
  /** Goes back unchanged with a decision, so that the machine can refuse one on an idea that has changed since. */
  revision: z.unknown().optional(),
  title: text,
  rationale: text,
  /** The smallest step that acts on it. */
  minimalAction: text,
  /** One of the decisions, or "proposed". */
  status: text,
  /** The conversation that it comes from. */
  originSessionId: text,
  /** The version of the evidence that it rests on. */
  checkpoint: z.union([z.string(), z.number()]).catch(''),
});

export type Idea = z.infer<typeof IdeaSchema>;
export type IdeaDecision = 'accepted' | 'deferred' | 'rejected';
export type IdeasTarget = RpcTarget;

export const ideaDecisions: readonly IdeaDecision[] = ['accepted', 'deferred', 'rejected'];
export const ideaQuickDecisions = ['accepted', 'rejected'] as const;

/** Getters, so that the labels follow the language. */
export const decisionLabels: Readonly<Record<IdeaDecision, string>> = {
  get accepted() {
    return t('i18nWobba.accept');
  },
  get deferred() {
    return t('i18nWobba.reconsider');
  },
  get rejected() {
    return t('i18nWobba.reject');
  },
};

export function statusLabel(status: string): string {
  switch (status) {
    case 'proposed':
      return t('i18nWobba.awaitingAcceptance');
    case 'accepted':
      return t('i18nWobba.accepted');
    case 'deferred':
    case 'rejected':
      return decisionLabels[status];
    default:
      return t('i18nWobba.awaitingConfirmation');
  }
}

/** A deferred idea can be decided on again. */
export function isHandledIdea({ status }: Pick<Idea, 'status'>): boolean {
  return status === 'accepted' || status === 'rejected';
}

/** The text that an accepted idea puts into the composer. */
export function ideaDraftText({ title, minimalAction }: Pick<Idea, 'title' | 'minimalAction'>): string {
  return [title.trim(), minimalAction.trim()].filter(Boolean).join('\n\n');
}

/** Null while no machine can be reached. */
export function ideasRpcTarget(machines: Parameters<typeof resolveMachineRpcRoute>[0]): IdeasTarget | null {
  const route = resolveMachineRpcRoute(machines);
  return route.kind === 'unreachable' ? null : routeToRpcTarget(route);
}

export async function listIdeas(ownerId: string, target: IdeasTarget): Promise<Idea[]> {
  const failure = t('i18nWobba.ideasNotSynced');
  const { ideas } = unwrapOrThrow(readAnswer(await rpcCall('idea-list', { ownerId }, target)), failure);
  if (!Array.isArray(ideas)) throw new Error(failure);
  return readRows(ideas, IdeaSchema);
}

/** Resolves with the idea as the machine has stored it. */
export async function decideIdea(
  { ownerId, id, revision }: Pick<Idea, 'ownerId' | 'id' | 'revision'>,
  decision: IdeaDecision,
  target: IdeasTarget,
): Promise<Idea> {
  const failure = t('i18nWobba.ideaIncomplete');
  const params = { ownerId, ideaId: id, expectedRevision: revision, decision };
  const answer = unwrapOrThrow(readAnswer(await rpcCall('idea-decide', params, target)), failure);
  const idea = IdeaSchema.safeParse(answer.idea);
  if (!idea.success) throw new Error(failure);
  return idea.data;
}
