/**
 * All settings pages with their address, their frame, and their entry in the settings navigation. The texts
 * are getters, so that they follow the language.
 */
import type { IconName } from '@/components/ui/icons/Icon';
import { iapTopUpRequired, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { type TextKey, t } from '@/text';

export type SettingsGroup = 'personal' | 'integrations' | 'app';

type NavEntry = { group: SettingsGroup; icon: IconName; readonly label: string };
type Heading = { readonly title: string; readonly subtitle: string };

type Page<Id extends string> = {
  id: Id;
  path: string;
  /** A "shell" page is shown beside the settings navigation, and a "standalone" one has its own frame. */
  chrome: 'shell' | 'standalone';
  /** Null for pages that are opened from elsewhere. */
  nav: NavEntry | null;
  /** Null for pages that draw their own heading, or have none. */
  meta: Heading | null;
  /** Whether the address may name the machine that the page is about. */
  acceptsMachineId: boolean;
};

export const SETTINGS_DESTINATIONS = {
  general: page('general', {
    path: '/settings/appearance',
    nav: entry('personal', 'options-outline', 'settings.appearance'),
    meta: heading('settingsNavigation.appearance', 'settingsNavigation.appearanceHint'),
  }),
  theme: page('theme', {
    nav: entry('personal', 'color-palette-outline', 'settingsNavigation.theme'),
    meta: heading('settingsNavigation.theme', 'settingsNavigation.themeHint'),
  }),
  account: page('account', {
    nav: entry('personal', 'person-circle-outline', 'settings.account'),
    meta: heading('settingsNavigation.account', 'settingsNavigation.accountHint'),
  }),
  secrets: page('secrets', {
    nav: entry('personal', 'key-outline', 'settingsNavigation.secrets'),
    meta: heading('settingsNavigation.secrets', 'settingsNavigation.secretsHint'),
    acceptsMachineId: true,
  }),
  machines: page('machines', {
    nav: entry('personal', 'desktop-outline', 'settingsNavigation.machines'),
    meta: heading('settingsNavigation.machines', 'settingsNavigation.machinesHint'),
  }),
  'companion-devices': page('companion-devices', {
    nav: entry('personal', 'watch-outline', 'settingsNavigation.companions'),
    meta: heading('settingsNavigation.companions', 'settingsNavigation.companionsHint'),
  }),
  'quick-ask': page('quick-ask', { chrome: 'standalone' }),
  'phone-use': page('phone-use', { chrome: 'standalone' }),
  shortcuts: page('shortcuts', {
    nav: entry('personal', 'keypad-outline', 'shortcuts.screenTitle'),
    meta: heading('settingsNavigation.shortcuts', 'settingsNavigation.shortcutsHint'),
  }),
  usage: page('usage', {
    nav: entry('personal', 'analytics-outline', 'settings.usage'),
    meta: {
      get title() {
        return t('settingsNavigation.usage');
      },
      get subtitle() {
        return moneySurfaceVisible()
          ? t('settingsNavigation.usageBilledHint')
          : t('settingsNavigation.usageHint');
      },
    },
  }),
  storage: page('storage', {
    nav: entry('personal', 'server-outline', 'settings.storage'),
    meta: heading('settingsNavigation.storage', 'settingsNavigation.storageHint'),
    acceptsMachineId: true,
  }),
  'archived-threads': page('archived-threads', {
    nav: entry('personal', 'archive-outline', 'settingsArchivedThreads.title'),
    meta: heading('settingsNavigation.archived', 'settingsNavigation.archivedHint'),
    acceptsMachineId: true,
  }),
  profiles: page('profiles', {
    nav: entry('integrations', 'hardware-chip-outline', 'settings.profiles'),
    meta: heading('settingsNavigation.profiles', 'settingsNavigation.profilesHint'),
    acceptsMachineId: true,
  }),
  mcp: page('mcp', {
    nav: entry('integrations', 'git-network-outline', 'settings.mcp'),
    meta: heading('settingsNavigation.mcp', 'settingsNavigation.mcpHint'),
    acceptsMachineId: true,
  }),
  voice: page('voice', {
    nav: entry('integrations', 'mic-outline', 'settingsNavigation.voice'),
    meta: heading('settingsNavigation.voice', 'settingsNavigation.voiceHint'),
  }),
  hooks: page('hooks', {
    nav: entry('integrations', 'flash-outline', 'settingsHooks.title'),
    meta: heading('settingsHooks.title', 'settingsHooks.subtitle'),
    acceptsMachineId: true,
  }),
  about: page('about', {
    nav: entry('app', 'information-circle-outline', 'settings.about'),
    meta: heading('settingsNavigation.about', 'settingsNavigation.aboutHint'),
  }),
  features: page('features', {
    nav: entry('app', 'flask-outline', 'settingsNavigation.features'),
    meta: heading('settingsNavigation.features', 'settingsNavigation.featuresHint'),
  }),
  'hosted-machines': page('hosted-machines', { chrome: 'standalone' }),
  'hosted-machine-buy': page('hosted-machine-buy', {
    chrome: 'standalone',
    // Phones show this title in a header above the page's own.
    meta: {
      get title() {
        return moneySurfaceVisible() ? t('i18nAuth.buyHost') : t('i18nAuth.createHost');
      },
      subtitle: '',
    },
  }),
  'scheduled-tasks': page('scheduled-tasks', { chrome: 'standalone', acceptsMachineId: true }),
  topup: page('topup', {
    meta: {
      get title() {
        return t('i18nFinal.topUpTitle');
      },
      // In other builds, the page links to the account on the web.
      get subtitle() {
        return iapTopUpRequired() ? t('i18nFinal.appStoreTopUp') : '';
      },
    },
  }),
  language: page('language', {}),
  // Its heading is in Chinese in every language.
  'orlet-setup': page('orlet-setup', {
    meta: { title: '添加盒子', subtitle: '给 Norvo 盒子配网，并添加到你的账号' },
  }),
};

export type SettingsDestinationId = keyof typeof SETTINGS_DESTINATIONS;
export type SettingsDestination = Page<SettingsDestinationId>;
export type SettingsCategory = SettingsDestination & { nav: NavEntry };

export const ALL_SETTINGS_DESTINATIONS: readonly SettingsDestination[] = Object.values(SETTINGS_DESTINATIONS);

/** The pages listed in the settings navigation. */
export const SETTINGS_CATEGORIES: readonly SettingsCategory[] = ALL_SETTINGS_DESTINATIONS.filter(
  (destination): destination is SettingsCategory => destination.nav !== null,
);

export const STANDALONE_SETTINGS_PATHS: readonly string[] = ALL_SETTINGS_DESTINATIONS.filter(
  ({ chrome }) => chrome === 'standalone',
).map(({ path }) => path);

/** The machine is added only for pages that accept one. */
export function settingsHref(
  id: SettingsDestinationId,
  { machineId }: { machineId?: string | null } = {},
): string {
  const { path, acceptsMachineId } = SETTINGS_DESTINATIONS[id];
  return acceptsMachineId && machineId ? `${path}?machineId=${encodeURIComponent(machineId)}` : path;
}

export function findSettingsDestinationByPath(path: string): SettingsDestination | null {
  const route = path.replace(/[?#].*$/s, '').replace(/\/+$/, '');
  return ALL_SETTINGS_DESTINATIONS.find((destination) => destination.path === route) ?? null;
}

function page<Id extends string>(id: Id, page: Partial<Omit<Page<Id>, 'id'>>): Page<Id> {
  return {
    id,
    path: `/settings/${id}`,
    chrome: 'shell',
    nav: null,
    meta: null,
    acceptsMachineId: false,
    ...page,
  };
}

function entry(group: SettingsGroup, icon: IconName, label: TextKey): NavEntry {
  return {
    group,
    icon,
    get label() {
      return t(label);
    },
  };
}

function heading(title: TextKey, subtitle: TextKey): Heading {
  return {
    get title() {
      return t(title);
    },
    get subtitle() {
      return t(subtitle);
    },
  };
}
