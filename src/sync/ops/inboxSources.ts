/** The sources through which outside messages reach a machine: which there are, where they are mounted, how they run. */
import { z } from 'zod';
import { createMachineReader } from '@/loading/machineReader';
import { lenient, listOf, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, askMachineForList, foldFailure, type MachineAnswer } from './envelope';

export const SubscriptionSchema = z.looseObject({
  /** The id of the source. */
  id: z.string(),
  /** The platform, where neither its template nor its plugin can be named. */
  kind: optionalText,
  pluginId: optionalText,
  templateId: optionalText,
  /** What the user calls it. */
  displayName: optionalText,
  /** The account or bot on the platform. */
  externalId: optionalText,
  /** Stands in for `externalId`. */
  account: optionalText,
  /** Epoch seconds. */
  createdAt: optionalNumber,
});

export const SourceStatusSchema = z.looseObject({
  source: z.string(),
  /** "receiving", "reconnecting", "unavailable", "paused" or another one. */
  state: z.string().catch(''),
  /** Epoch seconds. Only sources that are polled have it. */
  nextPollAt: optionalNumber,
  /** Messages that were refused because the source was mounted in no conversation. */
  unboundRejectedEvents: optionalNumber,
  /** Epoch seconds. */
  lastUnboundRejectAt: optionalNumber,
});

export const SourceSessionSchema = z.looseObject({
  source: z.string(),
  sessionId: z.string(),
  displayName: optionalText,
});

export const TemplateSchema = z.looseObject({
  templateId: z.string(),
  pluginId: optionalText,
  pluginName: optionalText,
  displayName: optionalText,
  /** The names by language. */
  displayNameLocalized: lenient(z.record(z.string(), z.string())),
  /** Its place among the other templates. */
  displayOrder: optionalNumber,
  /** The platform that it connects. */
  driver: optionalText,
  /** "account" where the user signs in to an account; otherwise a bot is added. */
  identityKind: optionalText,
  /** What the agent calls the account that it is to connect. */
  accountLabel: optionalText,
  /** The agent's skill that connects it; without one, the plugin's id names it. */
  connectSkill: optionalText,
  iconUrl: optionalText,
  icon: optionalText,
  color: optionalText,
  /** The regions in which it can't run. */
  regionConstraint: lenient(
    z.object({
      excludedRegions: listOf(z.string()),
      unavailableTitle: optionalText,
      unavailableMessage: optionalText,
    }),
  ),
});

const MountSchema = z.looseObject({
  /** Mounting a source may make its persona another one. */
  wobba: lenient(z.looseObject({ changed: z.boolean().catch(false) })),
});

export type InboxSubscription = z.infer<typeof SubscriptionSchema>;
export type InboxSourceStatus = z.infer<typeof SourceStatusSchema>;
export type InboxSourceSession = z.infer<typeof SourceSessionSchema>;
export type ConnectorTemplate = z.infer<typeof TemplateSchema>;

/** Long enough for views that load together, and shorter than any view waits between two reads. */
const LISTS_FRESH_MS = 2_000;

/** A list that machines keep of their sources, by the operation that returns it. */
type SourceList<Row> = { method: string; row: z.ZodType<Row> };

const TEMPLATES = { method: 'inbox-connector-templates', row: TemplateSchema };
const STATUSES = { method: 'inbox-source-status', row: SourceStatusSchema };
const MOUNTS = { method: 'inbox-source-sessions', row: SourceSessionSchema };
const SUBSCRIPTIONS = { method: 'inbox-subscription-list', row: SubscriptionSchema };

/**
 * The lists that a machine keeps of its sources. Each part is one list, named by its operation; a change invalidates
 * all of them.
 */
export const inboxSourceLists = createMachineReader<readonly unknown[]>(
  'inbox sources',
  (machineId, method = MOUNTS.method) => askMachineForList(machineId, method, 'data'),
  { freshMs: LISTS_FRESH_MS },
);

/** Which platforms can be connected, and where. */
export const machineInboxConnectorTemplatesStrict = reader(TEMPLATES);
export const machineInboxSubscriptionListStrict = reader(SUBSCRIPTIONS);
export const machineInboxSourceStatusStrict = reader(STATUSES);
export const machineInboxSourceSessionsStrict = reader(MOUNTS);

export const machineInboxConnectorTemplates = orEmpty(machineInboxConnectorTemplatesStrict);
export const machineInboxSubscriptionList = orEmpty(machineInboxSubscriptionListStrict);
export const machineInboxSourceStatus = orEmpty(machineInboxSourceStatusStrict);
export const machineInboxSourceSessions = orEmpty(machineInboxSourceSessionsStrict);

export const changeSources = (machineId: string, method: string, params: RpcParams): Promise<MachineAnswer> =>
  inboxSourceLists.change(machineId, () => askMachine(machineId, method, params));

// These return whether the machine did it. They fail only when it could not be reached, so that the user learns that
// it is offline.

/** From then on an agent in this session answers what arrives. Null when the machine refuses. */
export async function machineInboxBindSource(machineId: string, source: string, sessionId: string) {
  const answer = await changeSources(machineId, 'inbox-bind-source', { source, sessionId });
  return answer.success ? MountSchema.parse(answer) : null;
}

export const machineInboxUnbindSource = (machineId: string, source: string): Promise<boolean> =>
  isChanged(machineId, 'inbox-unbind-source', source);

/** The source pauses: it keeps its place and its history. */
export const machineInboxDisconnectSource = (machineId: string, source: string): Promise<boolean> =>
  isChanged(machineId, 'inbox-disconnect-source', source);

export const machineInboxResumeSource = (machineId: string, source: string): Promise<boolean> =>
  isChanged(machineId, 'inbox-resume-source', source);

const isChanged = async (machineId: string, method: string, source: string): Promise<boolean> =>
  (await changeSources(machineId, method, { source })).success === true;

function reader<Row>({ method, row }: SourceList<Row>) {
  return async (machineId: string, { force }: { force?: boolean } = {}): Promise<Row[]> =>
    readRows(await inboxSourceLists.read(machineId, { part: method, force }), row);
}

/** For pickers, which show an empty list when the machine doesn't answer. */
function orEmpty<T>(read: ReturnType<typeof reader<T>>): typeof read {
  return (machineId, options) =>
    foldFailure(
      () => read(machineId, options),
      () => [],
    );
}
