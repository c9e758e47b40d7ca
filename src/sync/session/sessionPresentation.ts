/** How every screen names a session: its title, the line below it, its avatar, and when it was last seen. */
import { getCurrentLanguage, t } from '@/text';
import { formatDay } from '@/text/formatMoment';
import { formatPathRelativeToHome } from '@/utils/paths';
import { getDefaultAvatarForModelId } from '../models/modelAvatars';
import type { Session } from '../store/types';
import { mountedSourceDisplayName } from './mountedSourceNames';
import type { Metadata } from './sessionMetadata';
import { isUntitledChatSentinel } from './untitledChat';

const PROMPT_TITLE_MAX_CHARS = 80;

/** A session that serves an inbox source goes by the source's name, whatever its own is. */
export function getSessionName({ metadata }: Pick<Session, 'metadata'>): string {
  if (!metadata) return t('status.unknown');
  const sourceId = metadata.dutySource?.trim();
  if (sourceId) return dutySourceName(sourceId, metadata);
  const name = metadata.name?.trim();
  if (name) return isUntitledChatSentinel(name) ? t('session.untitledChat') : name;
  return (
    metadata.scheduledTaskName?.trim() ||
    metadata.scheduledTaskPrompt?.trim().slice(0, PROMPT_TITLE_MAX_CHARS) ||
    metadata.path.split('/').findLast((segment) => segment !== '') ||
    t('status.unknown')
  );
}

/** The name of a source whose messages the session gets. */
export function dutySourceName(
  sourceId: string,
  metadata: Pick<Metadata, 'dutySourceLabels'> | null | undefined,
): string {
  const labels = metadata?.dutySourceLabels;
  const known = labels && Object.hasOwn(labels, sourceId) ? labels[sourceId] : null;
  return mountedSourceDisplayName(sourceId, known, getCurrentLanguage());
}

export function getSessionSubtitle({ metadata }: Pick<Session, 'metadata'>): string {
  if (!metadata) return t('status.unknown');
  const path = formatPathRelativeToHome(metadata.path, metadata.homeDir);
  return metadata.proxyModelId ? `${path} · ${metadata.proxyModelId}` : path;
}

/** Sessions without a picture or a known model share one generated avatar for each folder of a machine. */
export function getSessionAvatarId({ id, metadata }: Pick<Session, 'id' | 'metadata'>): string {
  if (!metadata) return id;
  const { avatarId, modelId, proxyModelId, machineId, path } = metadata;
  return (
    avatarId?.trim() ||
    getDefaultAvatarForModelId(modelId?.trim() || proxyModelId?.trim() || '') ||
    (machineId && path ? `${machineId}:${path}` : id)
  );
}

export function isSessionActive(session: Pick<Session, 'active' | 'connected'>): boolean {
  return session.connected ?? session.active;
}

const SECONDS_PER_MINUTE = 60;
const MINUTES_PER_HOUR = 60;
const HOURS_PER_DAY = 24;
const DAYS_PER_WEEK = 7;

/** A clock of a machine that runs ahead of ours makes the time lie in the future: that is just now. */
export function formatLastSeen(time: number, isActive = false, now = Date.now()): string {
  if (isActive) return t('status.activeNow');
  const seconds = Math.floor((now - time) / 1000);
  if (seconds < SECONDS_PER_MINUTE) return t('time.justNow');
  const minutes = Math.floor(seconds / SECONDS_PER_MINUTE);
  if (minutes < MINUTES_PER_HOUR) return t('time.minutesAgo', { count: minutes });
  const hours = Math.floor(minutes / MINUTES_PER_HOUR);
  if (hours < HOURS_PER_DAY) return t('time.hoursAgo', { count: hours });
  const days = Math.floor(hours / HOURS_PER_DAY);
  return days < DAYS_PER_WEEK ? t('sessionHistory.daysAgo', { count: days }) : formatDay(time, { now });
}

const OS_NAMES: ReadonlyMap<string, string> = new Map([
  ['darwin', 'macOS'],
  ['win32', 'Windows'],
  ['linux', 'Linux'],
  ['android', 'Android'],
  ['ios', 'iOS'],
  ['aix', 'AIX'],
  ['freebsd', 'FreeBSD'],
  ['openbsd', 'OpenBSD'],
  ['sunos', 'SunOS'],
]);

export function formatOSPlatform(platform: string | null | undefined): string {
  return platform ? (OS_NAMES.get(platform.toLowerCase()) ?? platform) : '';
}
