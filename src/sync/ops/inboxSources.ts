/** The sources through which outside messages reach a machine: which there are, where they are mounted, how they run. */
import { z } from 'zod';
import { createMachineReader } from '@/loading/machineReader';
import { lenient, listOf, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { askMachine, askMachineForList, foldFailure } from './envelope';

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
const SESSIONS_METHOD = 'inbox-source-sessions';

/**
 * The lists that a machine keeps of its sources. Each part is one list, named by its operation; a change invalidates
 * all of them.
 */
export const inboxSourceLists = createMachineReader<readonly unknown[]>(
  'inbox sources',
  (machineId, method = SESSIONS_METHOD) => askMachineForList(machineId, method, 'data'),
  { freshMs: LISTS_FRESH_MS },
);

/** Which platforms can be connected, and where. */
export const machineInboxConnectorTemplatesStrict = reader('inbox-connector-templates', TemplateSchema);
export const machineInboxSubscriptionListStrict = reader('inbox-subscription-list', SubscriptionSchema);
export const machineInboxSourceStatusStrict = reader('inbox-source-status', SourceStatusSchema);
export const machineInboxSourceSessionsStrict = reader(SESSIONS_METHOD, SourceSessionSchema);

export const machineInboxConnectorTemplates = orEmpty(machineInboxConnectorTemplatesStrict);
export const machineInboxSubscriptionList = orEmpty(machineInboxSubscriptionListStrict);
export const machineInboxSourceStatus = orEmpty(machineInboxSourceStatusStrict);
export const machineInboxSourceSessions = orEmpty(machineInboxSourceSessionsStrict);

// These return whether the machine did it. They fail only when it could not be reached, so that the user learns that
// it is offline.

/** From then on an agent in this session answers what arrives. Null when the machine refuses. */
export async function machineInboxBindSource(machineId: string, source: string, sessionId: string) {
  const bind = () => askMachine(machineId, 'inbox-bind-source', { source, sessionId });
  const answer = await inboxSourceLists.change(machineId, bind);
  return answer.success ? MountSchema.parse(answer) : null;
}

export const machineInboxUnbindSource = (machineId: string, source: string): Promise<boolean> =>
  isDone(machineId, 'inbox-unbind-source', source);

/** The source pauses: it keeps its place and its history. */
export const machineInboxDisconnectSource = (machineId: string, source: string): Promise<boolean> =>
  isDone(machineId, 'inbox-disconnect-source', source);

export const machineInboxResumeSource = (machineId: string, source: string): Promise<boolean> =>
  isDone(machineId, 'inbox-resume-source', source);

function reader<T>(method: string, row: z.ZodType<T>) {
  return async (machineId: string, { force }: { force?: boolean } = {}): Promise<T[]> =>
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

async function isDone(machineId: string, method: string, source: string): Promise<boolean> {
  const answer = await inboxSourceLists.change(machineId, () => askMachine(machineId, method, { source }));
  return answer.success === true;
}
