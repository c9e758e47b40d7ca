/** The app's main pages beside the conversations, as every sidebar lists them. */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { moveUser } from '@/components/navigation/backTrail';
import { navigatePeer } from '@/components/navigation/runConversationNav';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import type { IconName } from '@/components/ui/icons/Icon';
import { useInboxUnreadBadge } from '@/sync/inbox/inboxUnreadBadge';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useScheduledBadge } from '@/sync/tasks/useScheduledBadge';
import { t } from '@/text';

export const SCHEDULED = '/settings/scheduled-tasks';

export type SidebarPage = {
  icon: IconName;
  label: string;
  active: boolean;
  open: () => void;
  /** The label includes the count in words. */
  badge?: { count: number; urgent: boolean; label: string };
  testID: string;
};

export function useSidebarPages(): readonly SidebarPage[] {
  const path = usePathname();
  const goToPage = useGoToPage();
  const machineId = useWobbaMachineId();
  const unread = useInboxUnreadBadge(machineId);
  const { count, attention } = useScheduledBadge(machineId);
  return [
    {
      icon: 'file-tray-outline',
      label: t('tabs.inbox'),
      active: path.startsWith('/inbox'),
      open: () => goToPage('/inbox'),
      badge: { count: unread, urgent: true, label: t('wobbaUi.unreadCount', { count: unread }) },
      testID: 'rail-inbox',
    },
    {
      icon: 'timer-outline',
      label: t('tabs.scheduledTasks'),
      active: path.startsWith(SCHEDULED),
      open: () => goToPage(settingsHref('scheduled-tasks', { machineId })),
      badge: {
        count,
        urgent: attention > 0,
        label:
          attention > 0
            ? t('wobbaUi.activeAndFailedTasks', { count, failed: attention })
            : t('wobbaUi.activeTasks', { count }),
      },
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

export function useGoToPage(): (href: string) => void {
  const path = usePathname();
  // The details of a list's entry are parameters of the list's page. Its icon then leads back to the list.
  const isAtDetails = Object.keys(useGlobalSearchParams()).length > 0 && path !== '/';
  return (href) => moveUser(() => navigatePeer(router, href, isAtDetails ? null : path));
}
