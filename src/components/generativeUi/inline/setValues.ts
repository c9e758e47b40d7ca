/**
 * The values that users have set in the panels of conversations. A panel is mounted again when its reply is complete,
 * even while it is in use, and when it comes back into view. It then restores these values.
 */
import type { InlineUiActions } from '@/components/markdown/markdownModel';
import { RecentMap } from '@/utils/RecentMap';
import type { UiScope } from './uiExpression';

type PanelPlace = Pick<InlineUiActions, 'sessionId' | 'messageId'>;

const values = new RecentMap<string, UiScope>(50);

export function rememberValues(source: string, place: PanelPlace, scope: UiScope): void {
  if (place.sessionId) values.set(keyOf(source, place), scope);
}

export function valuesSetBefore(source: string, place: PanelPlace): UiScope | undefined {
  return values.peek(keyOf(source, place)) ?? values.peek(streamedKeyOf(source, place));
}

/** Moves the values from the streamed reply to its message, because the same panel may be written again. */
export function claimStreamedValues(source: string, place: PanelPlace): void {
  const key = streamedKeyOf(source, place);
  const streamed = values.peek(key);
  if (!place.messageId || !streamed || values.peek(keyOf(source, place))) return;
  values.delete(key);
  rememberValues(source, place, streamed);
}

/** A reply has no message until it is complete. */
function streamedKeyOf(source: string, { sessionId }: PanelPlace): string {
  return keyOf(source, { sessionId });
}

function keyOf(source: string, { sessionId, messageId }: PanelPlace): string {
  return JSON.stringify([sessionId, messageId, source]);
}
