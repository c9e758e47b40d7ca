/** The app's main pages beside the conversations, as every sidebar lists them. */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { moveUser } from '@/components/navigation/backTrail';
import { navigatePeer } from '@/components/navigation/runConversationNav';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import type { IconName } from '@/components/ui/icons/Icon';
import { useInboxUnreadBadge } from '@/sync/inbox/inboxUnreadBadge';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { type ScheduledBadge, useScheduledBadge } from '@/sync/tasks/useScheduledBadge';
import { t } from '@/text';

export const SCHEDULED = '/settings/scheduled-tasks';

export type SidebarPage = {
  icon: IconName;
  label: string;
  active: boolean;
  open: () => void;
  badge?: PageBadge;
  testID: string;
};

/** The label includes the count in words. */
export type PageBadge = { count: number; urgent: boolean; label: string };

export const unreadBadge = (count: number): PageBadge => ({
  count,
  urgent: true,
  label: t('wobbaUi.unreadCount', { count }),
});

export const scheduledBadge = ({ count, attention }: ScheduledBadge): PageBadge => ({
  count,
  urgent: attention > 0,
  label:
    attention > 0
      ? t('wobbaUi.activeAndFailedTasks', { count, failed: attention })
      : t('wobbaUi.activeTasks', { count }),
});

export function useSidebarPages(): readonly SidebarPage[] {
  const path = usePathname();
  const goToPage = useGoToPage();
  const machineId = useWobbaMachineId();
  const unread = useInboxUnreadBadge(machineId);
  const scheduled = useScheduledBadge(machineId);
  return [
    {
      icon: 'file-tray-outline',
      label: t('tabs.inbox'),
      active: path.startsWith('/inbox'),
      open: () => goToPage('/inbox'),
      badge: unreadBadge(unread),
      testID: 'rail-inbox',
    },
    {
      icon: 'timer-outline',
      label: t('tabs.scheduledTasks'),
      active: path.startsWith(SCHEDULED),
      open: () => goToPage(settingsHref('scheduled-tasks', { machineId })),
      badge: scheduledBadge(scheduled),
      testID: 'open-scheduled-tasks',
    },
    {
      icon: 'bulb-outline',
      label: t('wobbaUi.ideas'),
      active: path === '/ideas',
      open: () => goToPage('/ideas'),
      testID: 'open-ideas',
    },
    {
      icon: 'flash-outline',
      label: t('tabs.skills'),
      active: path.startsWith('/skills'),
      open: () => goToPage('/skills'),
      testID: 'open-skills',
    },
  ];
}

/** A sidebar stays beside the page it opened, so pressing its button again must not open that page once more. */
export function useGoToPage(): (href: string) => void {
  const path = usePathname();
  // A page may name its machine here. If it shows the details of a list's entry, the button leads back to the list.
  const query = Object.entries(useGlobalSearchParams())
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
    .join('&');
  const current = query && path !== '/' ? `${path}?${query}` : path;
  return (href) => moveUser(() => navigatePeer(router, href, current));
}
