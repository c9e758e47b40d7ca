/** The rows of the settings home that lead to the pages of individual features. */

import type { SettingsDestinationId } from '@/components/navigation/settingsDestinations';
import type { IconName } from '@/components/ui/icons/Icon';
import { t } from '@/text';

export type SettingsFeatureRow = {
  /**
   * 'cloud-account' is the one ID that isn't a settings page. Code that navigates or looks up a
   * path has to set it apart first.
   */
  id: SettingsDestinationId | 'cloud-account';
  icon: IconName;
  title: string;
  subtitle: string;
};

/** This text is the same in every language. */
const QUICK_ASK_TITLE = '随手问';
const QUICK_ASK_SUBTITLE = '长按电源键唤起，截屏 + 说一句，发给默认 Wobba';
const PHONE_USE_TITLE = '手机后台操作 (Phone Use)';
const PHONE_USE_SUBTITLE = '本机 Android Machine、后台虚拟屏幕与无障碍/电池白名单自拉起';

/**
 * Returns the rows in the order in which they are shown. Apart from the translated texts, the
 * result depends only on the arguments, so the caller has to call it again when one of them
 * changes.
 */
export function settingsFeatureRows({
  signedIn,
  officialCloud,
  consoleLinkAllowed,
  hostedMachines,
  billed,
  phoneUse,
  isOffered,
}: {
  signedIn: boolean;
  /** Whether the server is one of the edition's own. */
  officialCloud: boolean;
  /**
   * Needed together with signedIn and officialCloud: if one of the three is false, the row for the
   * cloud account is left out.
   */
  consoleLinkAllowed: boolean;
  /**
   * Counts only for signed-in users, whatever the edition supports.
   */
  hostedMachines: boolean;
  /** Whether the edition shows prices and balances at all. */
  billed: boolean;
  /** Whether the app runs on a phone that is itself a machine. */
  phoneUse: boolean;
  /** Whether the page can be opened in this app. */
  isOffered: (id: SettingsDestinationId) => boolean;
}): SettingsFeatureRow[] {
  // A condition that fails leaves false in its place, so optional rows can stand in the list where
  // they belong. If every page is offered, a signed-out user without phoneUse gets 10 of the 13
  // entries: the cloud account, hosting and phone use drop out. The account row stays and only
  // changes its subtitle, and billed likewise affects just the subtitle of the usage row.
  const rows: (SettingsFeatureRow | false)[] = [
    signedIn &&
      officialCloud &&
      consoleLinkAllowed && {
        id: 'cloud-account',
        icon: 'cloud-outline',
        title: t('i18nSettings.cloudAccount'),
        subtitle: t('i18nSettings.viewYourOfficialCloudAccountUsageOnTheWeb'),
      },
    signedIn &&
      hostedMachines && {
        id: 'hosted-machines',
        icon: 'globe-outline',
        title: t('i18nSettings.myHosting'),
        subtitle: t('i18nSettings.cloudHostingWithAResidentSitesByWritingFiles'),
      },
    {
      id: 'account',
      icon: 'person-circle-outline',
      title: t('settings.account'),
      subtitle: signedIn
        ? t('settings.accountSubtitle')
        : t('i18nSettings.notSignedInManageSignAccountsAndSensitiveOperations'),
    },
    {
      id: 'secrets',
      icon: 'key-outline',
      title: t('i18nSettings.passwordsKeys'),
      subtitle: t('i18nSettings.manageEncryptedLocalCredentialsTheAgentCanReference'),
    },
    {
      id: 'general',
      icon: 'options-outline',
      title: t('settings.appearance'),
      subtitle: t('settings.appearanceSubtitle'),
    },
    {
      id: 'theme',
      icon: 'color-palette-outline',
      title: t('i18nSettings.theme'),
      subtitle: t('i18nSettings.customizeAccentsBackgroundsAndChatAppearance'),
    },
    {
      id: 'features',
      icon: 'flask-outline',
      title: t('settings.featuresTitle'),
      subtitle: t('settings.featuresSubtitle'),
    },
    {
      id: 'voice',
      icon: 'mic-outline',
      title: t('i18nSettings.liveAssistant'),
      subtitle: t('i18nSettings.enableCallsAndChooseVoiceModelsAndVoices'),
    },
    { id: 'quick-ask', icon: 'flash-outline', title: QUICK_ASK_TITLE, subtitle: QUICK_ASK_SUBTITLE },
    phoneUse && {
      id: 'phone-use',
      icon: 'phone-portrait-outline',
      title: PHONE_USE_TITLE,
      subtitle: PHONE_USE_SUBTITLE,
    },
    {
      id: 'shortcuts',
      icon: 'keypad-outline',
      title: t('shortcuts.screenTitle'),
      subtitle: t('shortcuts.entrySubtitle'),
    },
    {
      id: 'usage',
      icon: 'analytics-outline',
      title: t('settings.usage'),
      subtitle: billed ? t('settings.usageSubtitle') : t('settings.usageSubtitleUnbilled'),
    },
    {
      id: 'storage',
      icon: 'server-outline',
      title: t('settings.storage'),
      subtitle: t('settings.storageSubtitle'),
    },
  ];
  // The false entries have to go first, since the second filter reads an ID from each row. That
  // filter drops pages this app doesn't offer. The cloud account is let through before isOffered
  // is called, because it is no destination; its own conditions were already checked above.
  return rows.filter((row) => row !== false).filter(({ id }) => id === 'cloud-account' || isOffered(id));
}
