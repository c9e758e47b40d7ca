/** The conversations whose browser pane the user opened, and not an agent. They are remembered over a restart. */

import { z } from 'zod';
import { windowStorage } from '@/platform/windowStorage';
import { parseJson } from '@/utils/json';
import { readRows } from '@/utils/lenient';
import { PANE_STORAGE_KEYS } from './paneStorage';

const sessionIds = new Set(readRows(parseJson(windowStorage.read(PANE_STORAGE_KEYS.userOpened)), z.string()));

export function isPaneUserOpened(sessionId: string | null | undefined): boolean {
  return !!sessionId && sessionIds.has(sessionId);
}

export function setPaneUserOpened(sessionId: string, isOpened: boolean): void {
  if (sessionIds.has(sessionId) === isOpened) return;
  if (isOpened) sessionIds.add(sessionId);
  else sessionIds.delete(sessionId);
  windowStorage.write(PANE_STORAGE_KEYS.userOpened, JSON.stringify([...sessionIds]));
}
