/** The "About" page: newer versions, the release notes, and the running version. */
import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { StatusDot } from '@/components/ui/StatusDot';
import { useChangelog } from '@/components/updates/changelog/useChangelog';
import { ABOUT_TEXT } from '@/config/branding';
import { buildSetting } from '@/config/buildSettings';
import { changelogVisible } from '@/config/storefrontPolicy';
import { Modal } from '@/modal';
import { useLocalSettingMutable } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { trackWhatsNewClicked } from '@/track/tracking';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { DeveloperGroup } from './DeveloperGroup';
import { describeRunningVersion } from './runningVersion';
import { useUpdateCheck } from './useUpdateCheck';

const PRESSES_FOR_DEVELOPERS = 10;
const PRESS_PAUSE_MAX_MS = 2_000;
/** Keeps the "new" mark until the release notes cover it. */
const READ_AFTER_MS = 1_000;

export function AboutSettingsScreen() {
  return (
    <ItemList testID="screen-settings-about">
      <AboutSettingsPanel />
      {/* The settings home has this group too, but the desktop app never shows that page. */}
      <DeveloperGroup />
    </ItemList>
  );
}

export function AboutSettingsPanel() {
  const { colors } = useUnistyles().theme;
  const { checking, check } = useUpdateCheck();
  const { hasUnread, markAsRead } = useChangelog();
  const filingNumber = buildSetting('NORVO_ICP_FILING');

  const openNotes = () => {
    trackWhatsNewClicked();
    router.push('/changelog');
    setTimeout(markAsRead, READ_AFTER_MS);
  };
  return (
    <ItemGroup title={t('settings.about')} footer={ABOUT_TEXT} testID="section-about">
      <Item
        title={t('settings.checkUpdate')}
        subtitle={checking ? t('settings.checkUpdateChecking') : t('settings.checkUpdateSubtitle')}
        icon={<RowIcon name="cloud-download-outline" />}
        loading={checking}
        showChevron={false}
        onPress={check}
        testID="settings-check-update"
      />
      {changelogVisible() && (
        <Item
          title={t('settings.whatsNew')}
          subtitle={t('settings.whatsNewSubtitle')}
          icon={<RowIcon name="sparkles-outline" />}
          rightElement={
            hasUnread && (
              <View
                role="img"
                accessibilityLabel={t('wobbaUi.unread')}
                testID="settings-whats-new-unread-dot"
              >
                <StatusDot color={colors.status.error} size={ui.space[2]} />
              </View>
            )
          }
          showChevron={false}
          onPress={openNotes}
          testID="settings-whats-new"
        />
      )}
      <VersionRow />
      {!!filingNumber && (
        <Item
          title={t('settings.icpBeian')}
          detail={filingNumber}
          icon={<RowIcon name="shield-checkmark-outline" />}
        />
      )}
    </ItemGroup>
  );
}

/** A long press copies the details, and repeated presses switch the developer tools on or off. */
function VersionRow() {
  const [isDeveloper, setIsDeveloper] = useLocalSettingMutable('devModeEnabled');
  const { line, copyText } = describeRunningVersion();
  const press = useMultiClick(() => {
    setIsDeveloper(!isDeveloper);
    Modal.alert(
      t('modals.developerMode'),
      t(isDeveloper ? 'modals.developerModeDisabled' : 'modals.developerModeEnabled'),
    );
  });
  const copy = async () => {
    const label = t('common.version');
    if ((await copyTextToClipboard(copyText)) === 'copied') {
      Modal.alert(t('common.copied'), t('items.copiedToClipboard', { label }));
    } else Modal.alert(label, copyText);
  };
  return (
    <Item
      title={t('common.version')}
      subtitle={line}
      icon={<RowIcon name="information-circle-outline" />}
      showChevron={false}
      onPress={press}
      onLongPress={() => void copy()}
      testID="settings-version"
    />
  );
}

/** Calls `act` after enough presses in quick succession. */
function useMultiClick(act: () => void): () => void {
  const count = useRef(0);
  const reset = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(reset.current), []);
  return () => {
    clearTimeout(reset.current);
    count.current += 1;
    if (count.current === PRESSES_FOR_DEVELOPERS) {
      count.current = 0;
      act();
      return;
    }
    reset.current = setTimeout(() => {
      count.current = 0;
    }, PRESS_PAUSE_MAX_MS);
  };
}
