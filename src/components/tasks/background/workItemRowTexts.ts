/** Texts and colours for an item of background work. */
import type { IconName } from '@/components/ui/icons/Icon';
import type { BackgroundWorkItem } from '@/sync/ops/workItems';
import { t } from '@/text';
import type { ThemeColors } from '@/theme/themeTypes';

const MINUTE_MS = 60_000;

export function workItemStatusLook(
  status: BackgroundWorkItem['status'],
  { status: colors, warningCritical }: ThemeColors,
): { icon: IconName; color: string; label: string } {
  switch (status) {
    case 'running':
      return { icon: 'sync-circle', color: colors.connecting, label: t('i18nWobba.running') };
    case 'completed':
      return { icon: 'checkmark-circle', color: colors.connected, label: t('i18nWobba.completed') };
    case 'failed':
      return { icon: 'alert-circle', color: colors.error, label: t('i18nWobba.failed') };
    case 'cancelled':
      return { icon: 'stop-circle', color: warningCritical, label: t('i18nWobba.cancelled') };
    case 'pending':
      return { icon: 'time-outline', color: colors.default, label: t('i18nWobba.waiting') };
  }
}

export function workItemKindLabel(kind: BackgroundWorkItem['kind']): string {
  switch (kind) {
    case 'subagent':
      return t('i18nWobba.subagent');
    case 'dag_node':
      return t('i18nWobba.dagNode');
    case 'scheduled_task':
      return t('i18nWobba.scheduled');
    case 'scheduled_run':
      return t('i18nWobba.scheduledRun');
    case 'task_thread':
      return t('i18nWobba.dispatch');
    case 'tool_background_task':
      return t('i18nWobba.background');
  }
}

/** Returns the item's running time, or an empty string if its start can't be read. */
export function workItemElapsed(
  { createdAt, updatedAt, status }: Pick<BackgroundWorkItem, 'createdAt' | 'updatedAt' | 'status'>,
  nowMs: number,
): string {
  const start = Date.parse(createdAt);
  if (Number.isNaN(start)) return '';
  const updated = Date.parse(updatedAt);
  const end = status === 'running' || Number.isNaN(updated) ? nowMs : updated;
  const minutes = Math.floor(Math.max(0, end - start) / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  if (hours > 0) return `${hours}h ${minutes % 60}m`;
  return minutes > 0 ? `${minutes}m` : '<1m';
}
