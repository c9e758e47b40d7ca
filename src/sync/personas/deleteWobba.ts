import { isJsonObject } from '@/utils/json';

/** Whether the news of a persona (`detail`) is that the one on screen is gone. The root home always has one to show. */
export function shownWobbaWasDeleted(
  detail: unknown,
  shownWobbaId: string | null | undefined,
  isRootHome: boolean,
): boolean {
  if (!shownWobbaId || isRootHome || !isJsonObject(detail)) return false;
  return detail.deleted === true && detail.wobbaId === shownWobbaId;
}
