/** The platform's storage: JSON records with text keys, in one append-only file. */
import {
  appendFileSync,
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
} from 'node:fs';
import { dirname } from 'node:path';
import type { RecordStore } from './contract';

/** A written record is a line with `[key, value]`, a deleted one a line with `[key]`. */
type Line = [key: string, value?: unknown];

export function openRecordStore(path: string): RecordStore {
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
  const records = readRecords(path);
  compact(path, records);

  let file: number | null = openSync(path, 'a');
  const append = (line: Line) => {
    if (file === null) throw new Error(`${path} is closed`);
    // Written before `set` returns, so that a killed process loses nothing and the lines keep their order.
    appendFileSync(file, `${JSON.stringify(line)}\n`);
  };

  return {
    get: <T>(key: string) => records.get(key) as T | undefined,
    set(key, value) {
      append([key, value]);
      records.set(key, value);
    },
    delete(key) {
      if (!records.has(key)) return;
      append([key]);
      records.delete(key);
    },
    entries: <T>(prefix: string) =>
      [...records].filter(([key]) => key.startsWith(prefix)) as [key: string, value: T][],
    async close() {
      if (file !== null) closeSync(file);
      file = null;
    },
  };
}

/** A store within a store, whose records have keys below `place`. Closing it does nothing. */
export function recordsUnder(store: RecordStore, place: string): RecordStore {
  const prefix = `${place}/`;
  return {
    get: (key) => store.get(prefix + key),
    set: (key, value) => store.set(prefix + key, value),
    delete: (key) => store.delete(prefix + key),
    entries: <T>(wanted: string) =>
      store.entries<T>(prefix + wanted).map(([key, value]): [string, T] => [key.slice(prefix.length), value]),
    close: async () => {},
  };
}

function readRecords(path: string): Map<string, unknown> {
  const records = new Map<string, unknown>();
  if (!existsSync(path)) return records;
  for (const text of readFileSync(path, 'utf8').split('\n')) {
    const line = parseLine(text);
    if (!line) continue;
    if (line.length === 1) records.delete(line[0]);
    else records.set(line[0], line[1]);
  }
  return records;
}

/** Null for an incomplete line, after a kill or on a full disk. No part of a record's text is itself valid JSON. */
function parseLine(text: string): Line | null {
  try {
    const line: unknown = JSON.parse(text);
    return Array.isArray(line) && typeof line[0] === 'string' ? (line as Line) : null;
  } catch {
    return null;
  }
}

/** Replaces the old file only when the new one is complete. */
function compact(path: string, records: Map<string, unknown>): void {
  const fresh = `${path}.new`;
  const file = openSync(fresh, 'w', 0o600);
  for (const record of records) appendFileSync(file, `${JSON.stringify(record)}\n`);
  closeSync(file);
  renameSync(fresh, path);
}
