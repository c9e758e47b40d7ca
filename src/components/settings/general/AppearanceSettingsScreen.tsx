/** Settings for the app's appearance: light or dark, its theme and language, and the look of conversations. */

import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { deviceLocales } from '@/platform/deviceLocales';
import { useLocalSetting, useSetting, useSettingMutable } from '@/sync/store/settingsHooks';
import { resolveDeviceLanguage, t } from '@/text';
import { setAppearanceMode } from '@/theme/themeStore';
import { nextAvatarStyle, nextThemePreference, shownAvatarStyle, shownLanguage } from './appearanceChoices';
import { SettingSwitch } from './SettingSwitch';

/**
 * Rows of two kinds share this screen. Some change a setting in place, as AppearanceRow,
 * AvatarStyleRow and the switches do; the theme and language rows only open a page of their own. A
 * setting with a longer list of choices therefore belongs on a page, one with two or three values
 * here.
 */
export function AppearanceSettingsScreen() {
  return (
    <ItemList testID="screen-settings-appearance">
      <ItemGroup
        title={t('settingsAppearance.theme')}
        footer={t('settingsAppearance.themeDescription')}
        testID="section-theme"
      >
        <AppearanceRow />
        <Item
          title={t('settingsUi.theme')}
          subtitle={t('settingsUi.themeEntrySubtitle')}
          icon={<RowIcon name="color-palette-outline" />}
          onPress={() => navigateToSettings('theme')}
          testID="settings-theme"
        />
      </ItemGroup>
      <ItemGroup
        title={t('settingsLanguage.title')}
        footer={t('settingsLanguage.description')}
        testID="section-language"
      >
        <LanguageRow />
      </ItemGroup>
      <DisplayGroup />
    </ItemList>
  );
}

/**
 * Has no menu: a press goes one step on from the value shown, so light leads to dark, dark to
 * adaptive and adaptive back to light. Two presses are needed to go back one step.
 */
function AppearanceRow() {
  const preference = useLocalSetting('themePreference');
  const choose = () => {
    const next = nextThemePreference(preference);
    // The setting and the theme store use different words for following the device, so 'adaptive'
    // has to become 'system' here, while 'light' and 'dark' go through unchanged. From 'dark', for
    // example, the next preference is 'adaptive' and the store receives 'system'.
    setAppearanceMode(next === 'adaptive' ? 'system' : next);
  };
  // The preference is the last part of two text keys. A new value in the cycle therefore needs an
  // entry under both themeDescriptions and themeOptions.
  return (
    <Item
      title={t('settings.appearance')}
      subtitle={t(`settingsAppearance.themeDescriptions.${preference}`)}
      detail={t(`settingsAppearance.themeOptions.${preference}`)}
      icon={<RowIcon name="contrast-outline" />}
      onPress={choose}
      testID="settings-appearance-mode"
    />
  );
}

/**
 * Only shows the choice and leads to the page where it is made.
 */
function LanguageRow() {
  const preferred = useSetting('preferredLanguage');
  // The device's language is resolved at each render but appears only when nothing was chosen. On
  // a German device null reads "Automatic (Deutsch)", 'fr' reads "Français", and a stored code
  // without texts reads just "Automatic".
  return (
    <Item
      title={t('settingsLanguage.currentLanguage')}
      detail={shownLanguage(preferred, resolveDeviceLanguage(deviceLocales()))}
      icon={<RowIcon name="language-outline" />}
      onPress={() => navigateToSettings('language')}
      testID="settings-language"
    />
  );
}

/**
 * Each switch names the account setting it reads and writes, and SettingSwitch accepts only names
 * of boolean settings. The avatar style has three values, so it needs a row of its own. None of
 * the switches passes a text for the off state, so their subtitles stay the same either way.
 */
function DisplayGroup() {
  return (
    <ItemGroup
      title={t('settingsAppearance.display')}
      footer={t('settingsAppearance.displayDescription')}
      testID="section-display"
    >
      <SettingSwitch
        setting="compactActiveSessions"
        title={t('settingsAppearance.compactActiveSessions')}
        subtitle={t('settingsAppearance.compactActiveSessionsDescription')}
        icon="albums-outline"
      />
      <SettingSwitch
        setting="viewInline"
        title={t('settingsAppearance.inlineToolCalls')}
        subtitle={t('settingsAppearance.inlineToolCallsDescription')}
        icon="code-slash-outline"
      />
      <SettingSwitch
        setting="expandTodos"
        title={t('settingsAppearance.expandTodoLists')}
        subtitle={t('settingsAppearance.expandTodoListsDescription')}
        icon="checkmark-done-outline"
      />
      <SettingSwitch
        setting="showLineNumbers"
        title={t('settingsAppearance.showLineNumbersInDiffs')}
        subtitle={t('settingsAppearance.showLineNumbersInDiffsDescription')}
        icon="list-outline"
      />
      <SettingSwitch
        setting="showLineNumbersInToolViews"
        title={t('settingsAppearance.showLineNumbersInToolViews')}
        subtitle={t('settingsAppearance.showLineNumbersInToolViewsDescription')}
        icon="code-working-outline"
      />
      <SettingSwitch
        setting="wrapLinesInDiffs"
        title={t('settingsAppearance.wrapLinesInDiffs')}
        subtitle={t('settingsAppearance.wrapLinesInDiffsDescription')}
        icon="return-down-forward-outline"
      />
      <SettingSwitch
        setting="alwaysShowContextSize"
        title={t('settingsAppearance.alwaysShowContextSize')}
        subtitle={t('settingsAppearance.alwaysShowContextSizeDescription')}
        icon="analytics-outline"
      />
      <AvatarStyleRow />
      <SettingSwitch
        setting="showFlavorIcons"
        title={t('settingsAppearance.showFlavorIcons')}
        subtitle={t('settingsAppearance.showFlavorIconsDescription')}
        icon="apps-outline"
      />
    </ItemGroup>
  );
}

function AvatarStyleRow() {
  const [stored, setStyle] = useSettingMutable('avatarStyle');
  // The stored style is a free string, so it is mapped to a known one before it serves as a text
  // key or as the start of the next step. A stored 'cubist' shows as gradient, and a press then
  // stores 'brutalist', the style after gradient. Showing the fallback does not overwrite the
  // stored value; only a press does.
  const shown = shownAvatarStyle(stored);
  return (
    <Item
      title={t('settingsAppearance.avatarStyle')}
      subtitle={t('settingsAppearance.avatarStyleDescription')}
      detail={t(`settingsAppearance.avatarOptions.${shown}`)}
      icon={<RowIcon name="person-circle-outline" />}
      onPress={() => setStyle(nextAvatarStyle(shown))}
      testID="settings-avatar-style"
    />
  );
}
