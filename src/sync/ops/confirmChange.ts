/** Changes whose answer may get lost: their outcome is looked up before anybody hears that it isn't known. */
import type { MachineReader } from '@/loading/machineReader';
import { systemClock } from '@/utils/clock';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { pause } from '@/utils/pause';
import { RecentMap } from '@/utils/RecentMap';
import { refusalOf } from '@/utils/refusalOf';
import { isUnansweredChange, isUndelivered } from '@/utils/rpcError';
import { captureAccount } from '../server/captureAccount';
import type { RpcParams } from '../socket/localHost';
import { askMachine, type MachineAnswer } from './envelope';

/** Whoever makes the change may still be at work when the connection ends. */
const LOOK_PAUSES_MS = [0, 1_500, 3_000];
/** A look at a machine that is away takes long by itself. */
const LOOK_BUDGET_MS = 40_000;
const MAX_UNANSWERED = 50;
/** After that, an effect that shows has another cause, such as a later change of the same kind. */
const REMEMBERED_MS = 600_000;

/** Gives what the change would have answered, or nothing while its effect doesn't show. */
export type FindOutcome<Answer> = () => Promise<Answer | null | undefined | false>;

/** Runs a change. If its answer is lost, `find` looks for its effect. While that doesn't show, the change fails as it did. */
export async function withLookUp<Answer>(
  change: () => Promise<Answer>,
  find: FindOutcome<Answer>,
): Promise<Answer> {
  const isSameAccount = captureAccount();
  const changing = change();
  const failure = await changing.then(refusalOf, (error: unknown) => error);
  if (!isUnansweredChange(failure)) return changing;
  const deadline = systemClock.now() + LOOK_BUDGET_MS;
  for (const pauseMs of LOOK_PAUSES_MS) {
    if (pauseMs > 0) await pause(pauseMs);
    if (!isSameAccount() || systemClock.now() >= deadline) break;
    const found = await find().catch(() => null);
    if (found) return found;
  }
  return changing;
}

/** A removal that is refused because somebody else has made it already is done. `find` then shows that it is gone. */
export async function orGone<Answer>(
  remove: () => Promise<Answer>,
  find: FindOutcome<Answer>,
): Promise<Answer> {
  const removing = remove();
  const failure = await removing.then(refusalOf, (error: unknown) => error);
  if (!failure || isUnansweredChange(failure) || isUndelivered(failure)) return removing;
  return (await find().catch(() => null)) || removing;
}

export type ConfirmChange<Answer> = (
  /** Names the change with all that it does. While the same one runs, a second call joins it. */
  key: string,
  change: () => Promise<Answer>,
  find: FindOutcome<Answer>,
) => Promise<Answer>;

/**
 * `withLookUp` for what must not be done twice unasked. If the outcome stays unknown, the user is told to look before the
 * next try. That one makes the change anew with `isNewWish`. Without it the change can be made only once, such as using up
 * a code, so that the next call with the same key first looks again. Each kind of answer needs an instance of its own.
 */
export function createConfirmChange<Answer>({ isNewWish = false } = {}): ConfirmChange<Answer> {
  const running = new InflightDedupe<Answer>();
  type Unanswered = { find: FindOutcome<Answer>; until: number; isSameAccount: () => boolean };
  const unanswered = new RecentMap<string, Unanswered>(MAX_UNANSWERED);

  const run: ConfirmChange<Answer> = async (key, change, find) => {
    const isSameAccount = captureAccount();
    const earlier = unanswered.get(key);
    // Only the first look knows how things were before the change.
    const look = earlier?.isSameAccount() && systemClock.now() < earlier.until ? earlier.find : find;
    const late = look !== find && (await look());
    unanswered.delete(key);
    if (late) return late;

    const changing = withLookUp(change, look);
    const failure = await changing.then(refusalOf, (error: unknown) => error);
    if (!isNewWish && isUnansweredChange(failure)) {
      unanswered.set(key, { find: look, until: systemClock.now() + REMEMBERED_MS, isSameAccount });
    }
    return changing;
  };
  return (key, change, find) => running.run(key, () => run(key, change, find));
}

/** For operations on machines. */
export const confirmChange = createConfirmChange<MachineAnswer>({ isNewWish: true });

/** An operation's name. A removal is done, too, if somebody else has made it already and the machine refuses it. */
export type Operation = string | { removal: string };

export const nameOf = (operation: Operation): string =>
  typeof operation === 'string' ? operation : operation.removal;

/** The same for a single operation, whose parameters name all that it does. `send` may replace the plain call. */
export const askOnce = (
  machineId: string,
  operation: Operation,
  params: RpcParams,
  find: FindOutcome<MachineAnswer>,
  send = () => askMachine(machineId, nameOf(operation), params),
): Promise<MachineAnswer> =>
  confirmChange(
    JSON.stringify([machineId, operation, params]),
    typeof operation === 'string' ? send : () => orGone(send, find),
    find,
  );

/**
 * An operation that changes what a machine lists. If its answer is lost, the new list shows whether it was done. `isDone`
 * also gets the list as it was known before, and returns true or the answer itself.
 */
export function changeListed<Data>(
  lists: MachineReader<Data>,
  machineId: string,
  operation: Operation,
  params: RpcParams,
  isDone: (list: Data, before: Data | undefined) => MachineAnswer | boolean | undefined,
  {
    part,
    send,
  }: {
    /** The part of the list that shows the effect. */
    part?: string;
    /** Replaces the call where not the `params` themselves are sent: they then only name the change. */
    send?: () => Promise<MachineAnswer>;
  } = {},
): Promise<MachineAnswer> {
  const before = lists.cached(machineId, part);
  const find = async () => {
    const outcome = isDone(await lists.read(machineId, { part, force: true }), before);
    return outcome === true ? { success: true } : outcome;
  };
  return lists.change(machineId, () => askOnce(machineId, operation, params, find, send));
}
