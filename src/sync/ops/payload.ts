/** Gives the fields that an answer carries beside its envelope their types. */
import { z } from 'zod';
import { type MachineAnswer, readRows } from './envelope';

/** The schema reads what callers rely on; everything else stays as the machine sent it. */
export async function withPayload<T extends object>(
  asked: Promise<MachineAnswer>,
  payload: z.ZodType<T>,
): Promise<MachineAnswer & T> {
  const answer = await asked;
  return { ...answer, ...payload.parse(answer) };
}

/** A field with a list: it is empty when missing, and elements that don't fit are left out. */
export function listOf<T>(row: z.ZodType<T>) {
  return z
    .array(z.unknown())
    .catch([])
    .transform((rows) => readRows(rows, row));
}

/** Fields that may be missing; a value of another type counts as missing too. */
export const optionalText = z.string().optional().catch(undefined);
export const textOrNull = z.string().nullable().catch(null);
