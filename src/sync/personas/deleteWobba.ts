/**
 * Deleting a persona: which ones can be deleted, what the user is asked and shown, and where the app goes afterwards.
 */
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { isUnansweredChange } from '@/utils/rpcError';
import type { DaemonCapabilityStatus } from '../store/machineHooks';
import type { ThreadsByWobba, WobbaRecord } from './wobbaRecords';
import { workbenchActiveWobbaId } from './wobbaRoutes';

export const WOBBA_DELETE_CAPABILITY = 'wobba.delete.v1';

export type WobbaDeleteTarget = Pick<WobbaRecord, 'id' | 'name' | 'isDefault' | 'workdir'>;

/** "refused": it is the default persona, which every machine keeps. */
export type WobbaDeleteOutcome = 'deleted' | 'cancelled' | 'refused' | 'failed';

export type WobbaDeleteCopy = ReturnType<typeof wobbaDeleteCopy>;

export type WobbaDeleteActions = {
  confirm(
    title: string,
    body: string,
    options: { confirmText: string; cancelText: string; destructive: true },
  ): Promise<boolean>;
  remove(id: string): Promise<unknown>;
  /** Where to go when the persona is on screen. */
  fallbackRoute(id: string): string | null;
  afterDelete(id: string): unknown;
  navigate(route: string): void;
  alert(title: string, message: string): void;
};

/** The host's own folders for personas: `…/.norvo/wobba/NAME`, and those of its development builds. */
const OWN_FOLDER = /(?:^|\/)(?:\.norvo|\.norvo-dev(?:\/[^/]+)?)\/wobba\/([^/]+)$/;

export function canDeleteWobba(
  target: Pick<WobbaRecord, 'isDefault'> | null | undefined,
  capability: DaemonCapabilityStatus,
): boolean {
  return !!target && !target.isDefault && capability === 'supported';
}

/** Whether the persona works in a folder of the user's, which stays as it is when the persona is deleted. */
export function isExternalWobbaWorkdir(workdir: string | null | undefined): boolean {
  const folder = (workdir ?? '').trim().replaceAll('\\', '/').replace(/\/+$/, '');
  if (!folder) return false;
  const name = OWN_FOLDER.exec(folder)?.[1];
  return name === undefined || name.startsWith('.');
}

export function wobbaDeleteCopy(name: string, workdir?: string | null) {
  return {
    title: t('wobbaDelete.title', { name }),
    body: isExternalWobbaWorkdir(workdir)
      ? t('wobbaDelete.bodyExternal', { name, path: (workdir ?? '').trim() })
      : t('wobbaDelete.body', { name }),
    confirm: t('wobbaDelete.confirm'),
    cancel: t('common.cancel'),
    failedTitle: t('wobbaDelete.failedTitle'),
    errorDefault: t('wobbaDelete.errorDefault'),
    errorUnknown: t('wobbaDelete.errorUnknown'),
  };
}

export function wobbaDeleteErrorKind(error: unknown): 'default' | 'unknown' {
  return /\bwobba_delete_default\b/.test(errorText(error)) ? 'default' : 'unknown';
}

export async function confirmAndDeleteWobba(
  { id, isDefault }: Pick<WobbaDeleteTarget, 'id' | 'isDefault'>,
  copy: WobbaDeleteCopy,
  actions: WobbaDeleteActions,
): Promise<WobbaDeleteOutcome> {
  if (isDefault) {
    actions.alert(copy.failedTitle, copy.errorDefault);
    return 'refused';
  }
  const buttons = { confirmText: copy.confirm, cancelText: copy.cancel, destructive: true } as const;
  if (!(await actions.confirm(copy.title, copy.body, buttons))) return 'cancelled';
  try {
    await actions.remove(id);
  } catch (error) {
    const isRefused = wobbaDeleteErrorKind(error) === 'default';
    const words = isUnansweredChange(error) ? errorText(error) : copy.errorUnknown;
    actions.alert(copy.failedTitle, isRefused ? copy.errorDefault : words);
    return isRefused ? 'refused' : 'failed';
  }
  // The route must be found first: it needs the persona and its threads, which the store then loses.
  const route = actions.fallbackRoute(id);
  await actions.afterDelete(id);
  if (route !== null) actions.navigate(route);
  return 'deleted';
}

export function routeAfterWobbaDelete({
  deletedId,
  pathname,
  wobbas,
  threadsByWobba,
  currentWobbaId,
}: {
  deletedId: string;
  pathname: string | null | undefined;
  wobbas: readonly WobbaRecord[];
  threadsByWobba: ThreadsByWobba;
  /** The persona whose home was focused last. */
  currentWobbaId: string | null;
}): '/' | null {
  const path = pathname || '/';
  const shownId = path === '/' ? currentWobbaId : workbenchActiveWobbaId(path, wobbas, threadsByWobba);
  return shownId === deletedId ? '/' : null;
}

/**
 * Whether an event's `detail` says that the persona on screen was deleted. The root home always has another one to
 * show.
 */
export function shownWobbaWasDeleted(
  detail: unknown,
  shownWobbaId: string | null | undefined,
  isRootHome: boolean,
): boolean {
  if (!shownWobbaId || isRootHome || !isJsonObject(detail)) return false;
  return detail.deleted === true && detail.wobbaId === shownWobbaId;
}
