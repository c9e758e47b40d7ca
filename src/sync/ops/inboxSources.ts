/** The sources through which outside messages reach a machine: which there are, where they are mounted, how they run. */
import { z } from 'zod';
import { lenient, listOf, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { askMachine, askMachineForList, foldFailure } from './envelope';

export const SubscriptionSchema = z.looseObject({
  /** The source that it is. */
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
  /** In seconds. */
  createdAt: optionalNumber,
});

export const SourceStatusSchema = z.looseObject({
  source: z.string(),
  /** "receiving", "reconnecting", "unavailable", "paused" or another one. */
  state: z.string().catch(''),
  /** In seconds; of a source that is asked for news from time to time. */
  nextPollAt: optionalNumber,
  /** Messages that were refused because the source was mounted in no conversation. */
  unboundRejectedEvents: optionalNumber,
  /** In seconds. */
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
  /** By language. */
  displayNameLocalized: lenient(z.record(z.string(), z.string())),
  /** Where it stands among the others. */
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
  /** Where it can't run. */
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

/** Which platforms can be connected, and where. */
export const machineInboxConnectorTemplatesStrict = reader('inbox-connector-templates', TemplateSchema);
export const machineInboxSubscriptionListStrict = reader('inbox-subscription-list', SubscriptionSchema);
export const machineInboxSourceStatusStrict = reader('inbox-source-status', SourceStatusSchema);
export const machineInboxSourceSessionsStrict = reader('inbox-source-sessions', SourceSessionSchema);

export const machineInboxConnectorTemplates = orEmpty(machineInboxConnectorTemplatesStrict);
export const machineInboxSubscriptionList = orEmpty(machineInboxSubscriptionListStrict);
export const machineInboxSourceStatus = orEmpty(machineInboxSourceStatusStrict);
export const machineInboxSourceSessions = orEmpty(machineInboxSourceSessionsStrict);

// These tell whether the machine did it, and fail only when it could not be asked: the user should hear that it is off.

/** From then on an agent in this session answers what arrives. Null when the machine did not do it. */
export async function machineInboxBindSource(machineId: string, source: string, sessionId: string) {
  const answer = await askMachine(machineId, 'inbox-bind-source', { source, sessionId });
  return answer.success ? MountSchema.parse(answer) : null;
}

export const machineInboxUnbindSource = (machineId: string, source: string): Promise<boolean> =>
  isDone(machineId, 'inbox-unbind-source', source);

/** The source pauses: it keeps its place and its history. */
export const machineInboxDisconnectSource = (machineId: string, source: string): Promise<boolean> =>
  isDone(machineId, 'inbox-disconnect-source', source);

export const machineInboxResumeSource = (machineId: string, source: string): Promise<boolean> =>
  isDone(machineId, 'inbox-resume-source', source);

function reader<T>(method: string, row: z.ZodType<T>): (machineId: string) => Promise<T[]> {
  return async (machineId) => readRows(await askMachineForList(machineId, method, 'data'), row);
}

/** For pickers, which go on without what a machine can't tell. */
function orEmpty<T>(read: (machineId: string) => Promise<T[]>): (machineId: string) => Promise<T[]> {
  return (machineId) =>
    foldFailure(
      () => read(machineId),
      () => [],
    );
}

async function isDone(machineId: string, method: string, source: string): Promise<boolean> {
  return (await askMachine(machineId, method, { source })).success === true;
}
