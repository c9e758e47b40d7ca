/** Changes to one connector, which name the state that the user saw, and its rules for group chats. */
import { z } from 'zod';
import { listOf, optionalFlag, optionalText } from '@/utils/lenient';
import { askMachine, foldFailure, type MachineAnswer } from './envelope';
import { changeSources, inboxSourceLists } from './inboxSources';

/** The room whose rules all groups of a source follow. */
const DEFAULT_ROOM = '*';

const ConnectorStateSchema = z.looseObject({
  source: z.string(),
  displayName: z.string().catch(''),
  platform: optionalText,
  externalId: optionalText,
  canDelete: optionalFlag,
  /** Set while the connector listens on a machine of the platform instead. */
  cloudOwnership: z.looseObject({ status: optionalText }).nullish().catch(null),
  listenerState: optionalText,
  /** The conversation that it is mounted on. */
  sessionId: z.string().nullish().catch(null),
  credentialConfigured: z.boolean().catch(false),
  updatedAt: z.union([z.string(), z.number()]),
});

export type ConnectorDeletePreflight = z.infer<typeof ConnectorStateSchema>;

export type ConnectorResult<T> = { success: true; data: T } | { success: false; error: string };

const AnyDataSchema = z.unknown().refine((data) => data !== undefined && data !== null);

/** What became of a group's messages. */
const OUTCOMES = ['received', 'woken', 'noted', 'ignored', 'unavailable'] as const;

type OutcomeCounts = Record<(typeof OUTCOMES)[number], number>;

const NO_COUNTS: OutcomeCounts = { received: 0, woken: 0, noted: 0, ignored: 0, unavailable: 0 };

const RoomsSchema = z.object({
  rooms: listOf(
    z.object({
      routeKey: optionalText,
      capture: optionalText,
      route: optionalText,
      tier: optionalText,
      focus: optionalText,
      smartToday: z.record(z.string(), z.number().catch(0)).catch({}),
    }),
  ),
  /** Whether the agent can also receive group messages that don't mention it. */
  fullGroupSupported: z.boolean().catch(false),
  decisionModelReady: z.boolean().catch(false),
});

/** "smart" has a decision model choose what wakes the agent, "mention" takes only what is addressed to it. */
export type GroupTier = 'smart' | 'mention';

export type InboxGroupState = Omit<z.infer<typeof RoomsSchema>, 'rooms'> & {
  sourceDefaultTier: string;
  /** What the decision model looks for. */
  focus: string;
  today: OutcomeCounts;
};

export const machineInboxConnectorDeletePreflight = (machineId: string, source: string) =>
  resultOf(
    askMachine(machineId, 'inbox-connector-delete-preflight', { source }),
    ConnectorStateSchema,
    'Connector delete preflight failed',
  );

/** Deletes the connector only while it is as the preflight saw it. */
export const machineInboxDeleteConnector = (
  machineId: string,
  { source, updatedAt, sessionId }: Pick<ConnectorDeletePreflight, 'source' | 'updatedAt' | 'sessionId'>,
) =>
  resultOf(
    changeSources(machineId, 'inbox-connector-delete', {
      source,
      expectedUpdatedAt: updatedAt,
      expectedSessionId: sessionId || undefined,
    }),
    AnyDataSchema,
    'Connector delete failed',
  );

export const machineInboxRenameConnector = (
  machineId: string,
  { source, displayName, updatedAt }: Pick<ConnectorDeletePreflight, 'source' | 'displayName' | 'updatedAt'>,
) =>
  resultOf(
    changeSources(machineId, 'inbox-connector-rename', { source, displayName, expectedUpdatedAt: updatedAt }),
    AnyDataSchema,
    'Connector rename failed',
  );

/** Null when the machine doesn't answer, or in a form that can't be read. */
export function machineInboxGroupState(machineId: string, source: string): Promise<InboxGroupState | null> {
  const read = async () => {
    const { data } = RoomsSchema.safeParse((await askMachine(machineId, 'inbox-rooms', { source })).data);
    return data ? groupStateOf(data) : null;
  };
  return foldFailure(read, () => null);
}

/** Sets the rule of all groups that have none of their own. */
export function machineInboxSetGroupDefault(
  machineId: string,
  source: string,
  tier: GroupTier,
  focus?: string,
): Promise<{ ok: boolean; error?: string }> {
  const set = async () => {
    const params = { source, routeKey: DEFAULT_ROOM, tier, focus };
    const { success, error } = await askMachine(machineId, 'inbox-room-policy-set', params);
    return success ? { ok: true } : { ok: false, error: error || 'failed' };
  };
  return foldFailure(set, (error) => ({ ok: false, error }));
}

/** The last step of moving a connector, which runs on the machine that it leaves. */
export const machineInboxMigrateToMachineComplete = (
  sourceMachineId: string,
  move: { source: string; targetMachineId: string },
) =>
  inboxSourceLists.change(sourceMachineId, () =>
    askMachine(sourceMachineId, 'inbox-migrate-to-machine-complete', move),
  );

function groupStateOf({ rooms, ...support }: z.infer<typeof RoomsSchema>): InboxGroupState {
  const standard = rooms.find(({ routeKey }) => routeKey === DEFAULT_ROOM);
  const isSmart = standard?.capture === 'all' && standard.route === 'decision';
  const today = { ...NO_COUNTS };
  for (const { smartToday } of rooms) {
    for (const outcome of OUTCOMES) today[outcome] += smartToday[outcome] ?? 0;
  }
  return {
    ...support,
    sourceDefaultTier: isSmart ? 'smart' : standard?.tier || 'mention',
    focus: standard?.focus ?? '',
    today,
  };
}

/** The operation succeeded only when the answer says so and brings its data. */
function resultOf<T>(
  request: Promise<MachineAnswer>,
  payload: z.ZodType<T>,
  fallback: string,
): Promise<ConnectorResult<T>> {
  const failed = (error: string): ConnectorResult<T> => ({ success: false, error });
  const read = async (): Promise<ConnectorResult<T>> => {
    const answer = await request;
    const { success, data } = payload.safeParse(answer.data);
    return answer.success && success ? { success, data } : failed(answer.error || fallback);
  };
  return foldFailure(read, failed, fallback);
}
