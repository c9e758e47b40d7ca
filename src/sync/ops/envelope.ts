/**
 * What all operations on machines and sessions share: how they ask, how they read an answer, and how a failure
 * reaches the caller. Each operation keeps to one way:
 * - it passes failures on: `askMachine`, `askSession` or `askMachineForList` alone;
 * - it also fails when the machine refuses: `throwIfRefused` or the stricter `unwrapOrThrow` around the answer;
 * - it never fails: `foldFailure` around everything, with `refusal` or a neutral value in the failure's place.
 */
import { z } from 'zod';
import { failureText } from '@/utils/errorText';
import { optionalFlag, optionalText } from '@/utils/lenient';
import { refusalError } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import type { RpcParams } from '../socket/localHost';
import type { MachineRpcOptions } from '../socket/relayedCalls';
import { storage } from '../store/storage';

const NO_ANSWER = {};

const MachineAnswerSchema = z
  .looseObject({
    /** Some operations are done unless this is false, others only when it is true. */
    success: optionalFlag,
    error: optionalText,
    message: optionalText,
  })
  .catch(NO_ANSWER);

/** An answer with all its fields; those of the payload are read by whoever knows them. */
export type MachineAnswer = z.infer<typeof MachineAnswerSchema>;

/** Fields without a value are not sent. */
export async function askMachine(
  machineId: string,
  method: string,
  params: RpcParams = {},
  options?: MachineRpcOptions,
): Promise<MachineAnswer> {
  return readAnswer(await apiSocket.machineRPC(machineId, method, withoutMissing(params), options));
}

/** The same for an operation that the session itself answers. */
export async function askSession(
  sessionId: string,
  method: string,
  params: RpcParams = {},
): Promise<MachineAnswer> {
  return readAnswer(await apiSocket.sessionRPC(sessionId, method, withoutMissing(params)));
}

/**
 * The rows that the answer holds under this name; older machines answer with the bare list. Without a list it
 * fails, because a caller that takes "unknown" for "none" throws away what it has.
 */
export async function askMachineForList(
  machineId: string,
  method: string,
  field: string,
  params: RpcParams = {},
  options?: MachineRpcOptions,
): Promise<unknown[]> {
  const answer = await apiSocket.machineRPC(machineId, method, withoutMissing(params), options);
  if (Array.isArray(answer)) return answer;
  const { success, error, [field]: rows } = readAnswer(answer);
  if (success === false || !Array.isArray(rows)) throw refusalError(error || `${method} failed`);
  return rows;
}

export function readAnswer(answer: unknown): MachineAnswer {
  return MachineAnswerSchema.parse(answer);
}

/**
 * The answer with types for the fields beside its envelope. The schema reads what callers rely on; everything else
 * stays as the machine sent it.
 */
export async function withPayload<T extends object>(
  request: Promise<MachineAnswer>,
  payload: z.ZodType<T>,
): Promise<MachineAnswer & T> {
  const answer = await request;
  return { ...answer, ...payload.parse(answer) };
}

/**
 * The answer, but only when the machine says that the operation is done. The fallback stands for a machine that doesn't
 * say why it isn't.
 */
export function unwrapOrThrow(answer: MachineAnswer, fallback: string | Error): MachineAnswer {
  if (answer.success === true) return answer;
  if (answer.error) throw refusalError(answer.error);
  throw typeof fallback === 'string' ? refusalError(fallback) : fallback;
}

/** For answers that are good unless the machine says otherwise. */
export function throwIfRefused(answer: MachineAnswer, fallback: string): MachineAnswer {
  if (answer.success === false) throw refusalError(answer.error || fallback);
  return answer;
}

/**
 * For operations whose answer may lack `success`. An answer that lacks the requested field too is a failure: read as
 * an empty list, it would hide what the machine has.
 */
export function requireField<Answer extends MachineAnswer>(
  answer: Answer,
  field: string,
  fallback: string,
): Answer {
  if (answer.success === undefined && answer[field] === undefined)
    throw refusalError(answer.error || fallback);
  return answer;
}

/** `instead` gives the result of an operation that failed, from the failure's text. */
export async function foldFailure<T, Failed>(
  run: () => Promise<T>,
  instead: (text: string) => Failed,
  fallback?: string,
): Promise<T | Failed> {
  try {
    return await run();
  } catch (error) {
    return instead(failureText(error, fallback));
  }
}

/** What a failed call looks like to callers that read answers. */
export function refusal(error: string): MachineAnswer {
  return { success: false, error };
}

/** Null while the session is unknown or has no machine. */
export function machineIdForSession(sessionId: string): string | null {
  return storage.getState().sessions.get(sessionId)?.metadata?.machineId || null;
}

export function requireMachineId(sessionId: string): string {
  const machineId = machineIdForSession(sessionId);
  if (!machineId) throw new Error(`No machineId for session ${sessionId}`);
  return machineId;
}

export function withoutMissing(fields: RpcParams): RpcParams {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
}
