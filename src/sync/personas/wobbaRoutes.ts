/** The addresses of personas and their conversations, and which name a new persona may have. */
import { t } from '@/text';
import { decodePathPart } from '@/utils/routePath';
import { type ThreadsByWobba, type WobbaRecord, wobbaOwningMainSegment } from './wobbaRecords';

export function wobbaHomeHref({ id, isDefault }: { id: string; isDefault: boolean }): string {
  return isDefault ? '/' : `/wobba/${id}`;
}

export function wobbaThreadHref(wobbaId: string, threadId: string): string {
  return `/wobba/${wobbaId}/thread/${threadId}`;
}

/** A conversation's own page. */
export function sessionHref(sessionId: string, machineId?: string | null): string {
  return `/session/${sessionId}${machineId ? `?machineId=${encodeURIComponent(machineId)}` : ''}`;
}

export function isWobbaThreadRoute(path: string | null | undefined): boolean {
  return /^\/wobba\/[^/]+\/thread\/[^/]+\/?$/.test(path ?? '');
}

/** Leads to the home when the persona has no main conversation. */
export function wobbaMainHref(mainThreadId: string | null | undefined): string {
  return mainThreadId ? `/session/${encodeURIComponent(mainThreadId)}` : '/';
}

/** The persona to which the page on screen belongs. */
export function workbenchActiveWobbaId(
  pathname: string,
  wobbas: readonly WobbaRecord[],
  threadsByWobba: ThreadsByWobba,
): string | null {
  const [, area, part] = /^\/(wobba|session)\/([^/?]+)/.exec(pathname) ?? [];
  if (!part) return null;
  const id = decodePathPart(part);
  if (area === 'wobba') return id;
  const owner = wobbaOwningMainSegment(wobbas, id);
  if (owner) return owner.id;
  for (const [wobbaId, threads] of threadsByWobba) {
    if (threads.some(({ threadId }) => threadId === id)) return wobbaId;
  }
  return null;
}

const NAME_MAX_LENGTH = 40;

/** What is wrong with a persona that is about to be created; null when nothing is. Its name becomes a folder's. */
export function validateNewWobba(
  { name, memoryMode }: { name: string; memoryMode: string },
  existingNames: readonly string[],
): string | null {
  const trimmed = name.trim();
  if (!trimmed) return t('i18nWobba.enterName');
  if (trimmed.length > NAME_MAX_LENGTH) return t('i18nWobba.nameTooLong');
  if (/[\\/]|^\.\.?$/.test(trimmed)) return t('i18nWobba.nameInvalid');
  if (existingNames.some((existing) => existing.trim() === trimmed)) return t('i18nWobba.duplicateName');
  return ['shared', 'independent'].includes(memoryMode) ? null : t('i18nWobba.invalidMemoryMode');
}
