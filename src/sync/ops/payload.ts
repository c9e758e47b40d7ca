/** Gives the fields that an answer carries beside its envelope their types. */
import type { z } from 'zod';
import type { MachineAnswer } from './envelope';

/** The schema reads what callers rely on; everything else stays as the machine sent it. */
export async function withPayload<T extends object>(
  asked: Promise<MachineAnswer>,
  payload: z.ZodType<T>,
): Promise<MachineAnswer & T> {
  const answer = await asked;
  return { ...answer, ...payload.parse(answer) };
}
