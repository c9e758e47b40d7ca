/** The conversations whose browser pane the user opened, and not an agent. They are remembered over a restart. */

import { z } from 'zod';
import { windowStorage } from '@/platform/windowStorage';
import { parseJson } from '@/utils/json';
import { readRows } from '@/utils/lenient';
import { PANE_STORAGE_KEYS, writeWindowRecord } from '../settings/windowRecords';

const readStored = () => windowStorage.read(PANE_STORAGE_KEYS.userOpened);

let known = { stored: null as string | null, sessionIds: new Set<string>() };

/** Read again after each change: the other windows open and close panes as well. */
function userOpened(): ReadonlySet<string> {
  const stored = readStored();
  if (stored !== known.stored) {
    known = { stored, sessionIds: new Set(readRows(parseJson(stored), z.string())) };
  }
  return known.sessionIds;
}

export function isPaneUserOpened(sessionId: string | null | undefined): boolean {
  return !!sessionId && userOpened().has(sessionId);
}

export function setPaneUserOpened(sessionId: string, isOpened: boolean): void {
  if (userOpened().has(sessionId) === isOpened) return;
  const sessionIds = new Set(userOpened());
  if (isOpened) sessionIds.add(sessionId);
  else sessionIds.delete(sessionId);
  writeWindowRecord(PANE_STORAGE_KEYS.userOpened, JSON.stringify([...sessionIds]));
  // A value that can't be stored still counts in this window.
  known = { stored: readStored(), sessionIds };
}
