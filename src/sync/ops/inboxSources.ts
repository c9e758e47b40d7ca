/** The sources through which outside messages reach a machine: which there are, where they are mounted, how they run. */
import { z } from 'zod';
import { lenient, listOf, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { askMachine, askMachineForList, foldFailure } from './envelope';

const SubscriptionSchema = z.looseObject({
  /** The source that it is. */
  id: z.string(),
  /** What the user calls it. */
  displayName: optionalText,
  pluginId: optionalText,
  templateId: optionalText,
  /** In seconds. */
  createdAt: optionalNumber,
});
const SourceStatusSchema = z.looseObject({ source: z.string(), state: z.string().catch('') });
const SourceSessionSchema = z.looseObject({
  source: z.string(),
  sessionId: z.string(),
  displayName: optionalText,
});
const TemplateSchema = z.looseObject({
  templateId: z.string(),
  pluginId: optionalText,
  pluginName: optionalText,
  displayName: optionalText,
  /** By language. */
  displayNameLocalized: lenient(z.record(z.string(), z.string())),
  /** The platform that it connects. */
  driver: optionalText,
  /** Where it can't run. */
  regionConstraint: lenient(
    z.object({
      excludedRegions: listOf(z.string()),
      unavailableTitle: optionalText,
      unavailableMessage: optionalText,
    }),
  ),
});

export type InboxSubscription = z.infer<typeof SubscriptionSchema>;
export type InboxSourceStatus = z.infer<typeof SourceStatusSchema>;
export type InboxSourceSession = z.infer<typeof SourceSessionSchema>;
export type ConnectorTemplate = z.infer<typeof TemplateSchema>;
const MountSchema = z.looseObject({
  /** Mounting a source may make its persona another one. */
  wobba: lenient(z.looseObject({ changed: z.boolean().catch(false) })),
});

/** Which platforms can be connected, and where. */
export const machineInboxConnectorTemplatesStrict = reader('inbox-connector-templates', TemplateSchema);
export const machineInboxSubscriptionListStrict = reader('inbox-subscription-list', SubscriptionSchema);
export const machineInboxSourceStatusStrict = reader('inbox-source-status', SourceStatusSchema);
export const machineInboxSourceSessionsStrict = reader('inbox-source-sessions', SourceSessionSchema);

export const machineInboxConnectorTemplates = orEmpty(machineInboxConnectorTemplatesStrict);
export const machineInboxSubscriptionList = orEmpty(machineInboxSubscriptionListStrict);
export const machineInboxSourceStatus = orEmpty(machineInboxSourceStatusStrict);
export const machineInboxSourceSessions = orEmpty(machineInboxSourceSessionsStrict);

/** From then on an agent in this session answers what arrives. Null when the machine did not do it. */
export const machineInboxBindSource = (machineId: string, source: string, sessionId: string) =>
  foldFailure(
    async () => {
      const answer = await askMachine(machineId, 'inbox-bind-source', { source, sessionId });
      return answer.success ? MountSchema.parse(answer) : null;
    },
    () => null,
  );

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

function isDone(machineId: string, method: string, source: string): Promise<boolean> {
  return foldFailure(
    async () => (await askMachine(machineId, method, { source })).success === true,
    () => false,
  );
}
