/** The settings pages that are specific to a machine. */
import { type SettingsDestinationId, settingsHref } from '@/components/navigation/settingsDestinations';
import type { IconName } from '@/components/ui/icons/Icon';
import { t } from '@/text';

export type MachineSettingsLink = {
  key: string;
  title: string;
  subtitle: string;
  icon: IconName;
  href: string;
};

/** This text is the same in every language. */
const PHONE_USE_TITLE = '手机后台操作 (Phone Use)';
const PHONE_USE_SUBTITLE = 'Vimra 后台虚拟屏幕、本机自拉起与无障碍/电池白名单授权';

export function getMachineSettingsLinks(
  machineId: string,
  { platform, isLocal }: { platform: string | undefined; isLocal: boolean },
): MachineSettingsLink[] {
  const link = (
    key: SettingsDestinationId,
    icon: IconName,
    title: string,
    subtitle: string,
  ): MachineSettingsLink => ({ key, title, subtitle, icon, href: settingsHref(key, { machineId }) });

  const isThisPhone = isLocal && !!platform?.startsWith('android');
  return [
    ...(isThisPhone
      ? [link('phone-use', 'phone-portrait-outline', PHONE_USE_TITLE, PHONE_USE_SUBTITLE)]
      : []),
    link('profiles', 'hardware-chip-outline', t('settings.profiles'), t('settings.profilesSubtitle')),
    {
      key: 'skills',
      title: t('settings.skills'),
      subtitle: t('settings.skillsSubtitle'),
      icon: 'extension-puzzle-outline',
      href: `/skills?machineId=${encodeURIComponent(machineId)}`,
    } as const,
    {
      key: 'agents',
      title: t('agent.title'),
      subtitle: t('agent.emptyDescription'),
      icon: 'construct-outline',
      href: `/agent?machineId=${encodeURIComponent(machineId)}`,
    } as const,
    link('mcp', 'git-network-outline', t('settings.mcp'), t('settings.mcpSubtitle')),
    link('hooks', 'flash-outline', t('settingsHooks.title'), t('settingsHooks.subtitle')),
    link(
      'scheduled-tasks',
      'timer-outline',
      t('settingsScheduledTasks.title'),
      t('settingsScheduledTasks.subtitle'),
    ),
    link(
      'archived-threads',
      'archive-outline',
      t('settingsArchivedThreads.title'),
      t('settingsArchivedThreads.subtitle'),
    ),
    link('storage', 'server-outline', t('settings.storage'), t('settings.storageSubtitle')),
  ];
}
