/**
 * Readers for the fields of transcript records. Opening a conversation checks thousands of records with long texts, so
 * a reader mostly returns the value itself, and a copy only if something had to change.
 */
import type { z } from 'zod';
import { isJsonObject } from '@/utils/json';

export const REFUSED = Symbol('refused');

export type Reader<T> = (value: unknown) => T | typeof REFUSED;
export type ReadBy<R> = R extends (value: unknown) => infer T ? Exclude<T, typeof REFUSED> : never;

type Fields = Readonly<Record<string, Reader<unknown>>>;
type Kinds = Readonly<Record<string, Fields>>;

type OptionalKey<F extends Fields> = { [K in keyof F]: undefined extends ReadBy<F[K]> ? K : never }[keyof F];
type RecordOf<F extends Fields> = { [K in Exclude<keyof F, OptionalKey<F>>]: ReadBy<F[K]> } & {
  [K in OptionalKey<F>]?: ReadBy<F[K]>;
};
type ItemOf<K extends Kinds, Further> = { [T in keyof K]: { type: T } & RecordOf<K[T]> & Further }[keyof K];

/** The keys that a record has beyond those that are checked. */
export type FurtherKeys = { [key: string]: unknown };

/** Wraps a reader in the `safeParse` that schemas have. */
export function checkedBy<T>(read: Reader<T>) {
  return {
    safeParse(value: unknown): { success: true; data: T } | { success: false; data?: undefined } {
      const data = read(value);
      return data === REFUSED ? { success: false } : { success: true, data };
    },
  };
}

export const anything: Reader<unknown> = (value) => value;
export const text: Reader<string> = (value) => (typeof value === 'string' ? value : REFUSED);
export const number: Reader<number> = (value) => (typeof value === 'number' ? value : REFUSED);
export const flag: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : REFUSED);

export function oneOf<const T extends string>(...texts: T[]): Reader<T> {
  return (value) => texts.find((known) => known === value) ?? REFUSED;
}

export function optional<T>(read: Reader<T>): Reader<T | undefined> {
  return (value) => (value === undefined ? undefined : read(value));
}

export function nullish<T>(read: Reader<T>): Reader<T | null | undefined> {
  return (value) => (value === undefined || value === null ? value : read(value));
}

export function bySchema<T>(schema: z.ZodType<T>): Reader<T> {
  return (value) => {
    const parsed = schema.safeParse(value);
    return parsed.success ? parsed.data : REFUSED;
  };
}

export function listOf<T>(readItem: Reader<T>): Reader<T[]> {
  return (value) => {
    if (!Array.isArray(value)) return REFUSED;
    let items: T[] = value;
    for (const [index, given] of value.entries()) {
      const item = readItem(given);
      if (item === REFUSED) return REFUSED;
      if (item === given) continue;
      if (items === value) items = [...value];
      items[index] = item;
    }
    return items;
  };
}

/** Either a list, or one value in its place. */
export function oneOrList<One, Item>(readOne: Reader<One>, readItem: Reader<Item>): Reader<One | Item[]> {
  const readList = listOf(readItem);
  return (value) => (Array.isArray(value) ? readList(value) : readOne(value));
}

/** A record that keeps all its keys. */
export function openRecord<F extends Fields>(fields: F): Reader<RecordOf<F> & FurtherKeys>;
export function openRecord(fields: Fields): Reader<FurtherKeys> {
  const readers = Object.entries(fields);
  return (value) => {
    if (!isJsonObject(value)) return REFUSED;
    let record = value;
    for (const [key, read] of readers) {
      const given = value[key];
      const field = read(given);
      if (field === REFUSED) return REFUSED;
      if (field === given) continue;
      if (record === value) record = { ...value };
      record[key] = field;
    }
    return record;
  };
}

/** A record that loses the keys which are not listed. */
export function closedRecord<F extends Fields>(fields: F): Reader<RecordOf<F>>;
export function closedRecord(fields: Fields): Reader<FurtherKeys> {
  const readOpen = openRecord(fields);
  const isListed = (key: string) => Object.hasOwn(fields, key);
  return (value) => {
    const record = readOpen(value);
    if (record === REFUSED) return REFUSED;
    for (const key in record) {
      if (!isListed(key)) return Object.fromEntries(Object.entries(record).filter(([key]) => isListed(key)));
    }
    return record;
  };
}

type NoKinds = Record<never, never>;

/** One of several kinds of records, distinguished by their `type`; the open ones keep all their keys. */
export function recordByType<Closed extends Kinds = NoKinds, Open extends Kinds = NoKinds>(kinds: {
  closed?: Closed;
  open?: Open;
}): Reader<ItemOf<Closed, unknown> | ItemOf<Open, FurtherKeys>>;
export function recordByType({ closed = {}, open = {} }: Record<string, Kinds>): Reader<FurtherKeys> {
  const readers = new Map<unknown, Reader<FurtherKeys>>();
  for (const [type, fields] of Object.entries(closed)) {
    readers.set(type, closedRecord({ type: anything, ...fields }));
  }
  for (const [type, fields] of Object.entries(open)) readers.set(type, openRecord(fields));
  return (value) => (isJsonObject(value) && readers.get(value.type)?.(value)) || REFUSED;
}
