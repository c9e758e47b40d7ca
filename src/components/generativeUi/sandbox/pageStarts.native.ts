/**
 * The web views of phones have processes of their own, so no page can freeze the app by computing. One that floods it with
 * messages can.
 */
import { openKeyValueStore } from '@/platform/keyValueStore';

const marks = openKeyValueStore('page-starts');

export const frozeTheApp = (pageId: string) => marks.getNumber(pageId) !== undefined;

export const noteFreeze = (pageId: string) => marks.set(pageId, Date.now());

export function noteStart(pageId: string): () => void {
  marks.delete(pageId);
  return () => {};
}
