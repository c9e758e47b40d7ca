/** Saves a fatal script error at the moment it happens, to be reported at the next start. */
import { z } from 'zod';
import type { KeyValueStore } from '@/platform/keyValueStore';
import { errorText } from '@/utils/errorText';

const CRASH_KEY = 'last-fatal-js-error';
const MESSAGE_MAX_LENGTH = 400;
const STACK_MAX_LENGTH = 600;
const STACK_MAX_FRAMES = 6;
const ROUTE_MAX_LENGTH = 120;

const crashRecordSchema = z.object({
  at: z.number(),
  fatal: z.boolean().catch(false),
  message: z.string(),
  stack: z.string().catch(''),
  route: z.string().catch(''),
});

export type CrashRecord = z.infer<typeof crashRecordSchema>;

export type GlobalErrorHandler = (error: unknown, isFatal?: boolean) => void;

/** The script runtime's interface for uncaught errors. Phones have one; browsers and Node do not. */
export type RuntimeErrorUtils = {
  getGlobalHandler?(): GlobalErrorHandler | undefined;
  setGlobalHandler?(handler: GlobalErrorHandler): void;
};

/** Returns whether the runtime lets its handler be replaced. The earlier handler still gets every error. */
export function installCrashCapture(
  errorUtils: RuntimeErrorUtils | undefined,
  openStore: () => KeyValueStore | null,
  currentRoute: () => string,
  now: () => number = Date.now,
): boolean {
  if (!errorUtils?.getGlobalHandler || !errorUtils.setGlobalHandler) return false;
  const previous = errorUtils.getGlobalHandler();
  errorUtils.setGlobalHandler((error, isFatal) => {
    try {
      const store = isFatal ? openStore() : null;
      if (store) saveCrash(store, buildCrashRecord(error, true, currentRoute(), now()));
    } catch {
      // The error itself matters more than its record.
    }
    previous?.(error, isFatal);
  });
  return true;
}

export function buildCrashRecord(error: unknown, fatal: boolean, route: string, at: number): CrashRecord {
  const message = error instanceof Error ? `${error.name}: ${errorText(error)}` : textOf(error);
  return {
    at,
    fatal,
    message: message.slice(0, MESSAGE_MAX_LENGTH),
    stack: error instanceof Error ? topFrames(error) : '',
    route: route.slice(0, ROUTE_MAX_LENGTH),
  };
}

export function saveCrash(store: KeyValueStore, record: CrashRecord): void {
  try {
    store.set(CRASH_KEY, JSON.stringify(record));
  } catch {
    // The app is crashing, so nothing can handle this failure.
  }
}

/** The saved crash, once: it is gone afterwards, also when it cannot be read. */
export function takeCrash(store: KeyValueStore): CrashRecord | null {
  try {
    const text = store.getString(CRASH_KEY);
    if (text === undefined) return null;
    try {
      store.delete(CRASH_KEY);
    } catch {
      // The crash is then reported once more at the next start.
    }
    return crashRecordSchema.parse(JSON.parse(text));
  } catch {
    return null;
  }
}

function topFrames(error: Error): string {
  if (typeof error.stack !== 'string') return '';
  // Some runtimes repeat the heading, which may run over several lines, above the frames.
  const frames = error.stack
    .replace(`${error.name}: ${error.message}`, '')
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line && !line.startsWith('Error'));
  return frames.slice(0, STACK_MAX_FRAMES).join(' | ').slice(0, STACK_MAX_LENGTH);
}

function textOf(value: unknown): string {
  if (typeof value === 'string') return value;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}
