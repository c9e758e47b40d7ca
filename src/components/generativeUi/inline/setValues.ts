/**
 * The values that users have set in the panels of conversations. A panel is mounted again when its reply is complete,
 * even while it is in use, and when it comes back into view. It then restores these values. They end with the account.
 */

import { captureAccount } from '@/sync/server/captureAccount';
import { RecentMap } from '@/utils/RecentMap';
import type { InlineUiActions } from '../inlineUiActions';
import type { UiScope } from './uiExpression';

type PanelPlace = Pick<InlineUiActions, 'sessionId' | 'messageId'> & {
  /** The panel's index among the equal ones of its text. */
  index: number;
};

const panels = new RecentMap<string, { isSameAccount: () => boolean; scope: UiScope }>(50);

export function rememberValues(source: string, place: PanelPlace, scope: UiScope): void {
  if (place.sessionId) panels.set(keyOf(source, place), { isSameAccount: captureAccount(), scope });
}

export function valuesSetBefore(source: string, place: PanelPlace): UiScope | undefined {
  return valuesAt(keyOf(source, place)) ?? valuesAt(streamedKeyOf(source, place));
}

/** Moves the values from the streamed reply to its message, because the same panel may be written again. */
export function claimStreamedValues(source: string, place: PanelPlace): void {
  const key = streamedKeyOf(source, place);
  const streamed = valuesAt(key);
  if (!place.messageId || !streamed || valuesAt(keyOf(source, place))) return;
  panels.delete(key);
  rememberValues(source, place, streamed);
}

function valuesAt(key: string): UiScope | undefined {
  const panel = panels.peek(key);
  return panel?.isSameAccount() ? panel.scope : undefined;
}

/** A reply has no message until it is complete. */
function streamedKeyOf(source: string, { sessionId, index }: PanelPlace): string {
  return keyOf(source, { sessionId, index });
}

function keyOf(source: string, { sessionId, messageId, index }: PanelPlace): string {
  return JSON.stringify([sessionId, messageId, index, source]);
}
