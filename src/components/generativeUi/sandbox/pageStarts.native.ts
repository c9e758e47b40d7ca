/**
 * The web views of phones run in processes of their own, so no page can freeze the app by computing. A page can still
 * flood the app with messages.
 */
import { openKeyValueStore } from '@/platform/keyValueStore';

const marks = openKeyValueStore('page-starts');

export const frozeTheApp = (pageId: string) => marks.getNumber(pageId) !== undefined;

export const noteFreeze = (pageId: string) => marks.set(pageId, Date.now());

export function noteStart(pageId: string): () => void {
  marks.delete(pageId);
  return () => {};
}
