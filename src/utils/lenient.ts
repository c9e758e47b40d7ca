/** Schemas for data from outside: a value that does not fit costs its own field or entry, never the whole record. */
import { z } from 'zod';

/** A field that may be missing; a value that does not fit counts as missing too. */
export function lenient<Schema extends z.ZodType>(schema: Schema) {
  return schema.optional().catch(undefined);
}

export const optionalText = lenient(z.string());
export const optionalNumber = lenient(z.number());
export const optionalFlag = lenient(z.boolean());

export const textOrNull = z.string().nullable().catch(null);
export const numberOrNull = z.number().nullable().catch(null);

/** The elements that fit the schema; anything but an array has none. */
export function readRows<T>(rows: unknown, schema: z.ZodType<T>): T[] {
  if (!Array.isArray(rows)) return [];
  return rows.flatMap((row) => {
    const { success, data } = schema.safeParse(row);
    return success ? [data] : [];
  });
}

/** A field with a list: it is empty when missing, and elements that don't fit are left out. */
export function listOf<T>(row: z.ZodType<T>) {
  return z
    .array(z.unknown())
    .catch([])
    .transform((rows) => readRows(rows, row));
}
