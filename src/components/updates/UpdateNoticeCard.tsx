/** A card that announces an update, with a button to start it. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { GlassSurface } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useOtaStore } from '@/sync/ota/otaStore';
import { reloadApp } from '@/sync/ota/otaUpdates';
import type { UpdateAttention } from '@/sync/store/desktopUpdateStatus';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { resolveUpdateNotice } from './updateNotice';
import { useTauriUpdate } from './useTauriUpdate';

type NoticeWords = { title: string; subtitle: string; action: string; isTrouble: boolean };

/** "floating" has a glass background, as the header above it does. */
export function UpdateNoticeCard({ variant = 'inline' }: { variant?: 'inline' | 'floating' }) {
  const { colors } = useUnistyles().theme;
  const { attention, version } = useTauriUpdate({ autoCheck: false });
  const ota = useOtaStore();

  const notice = resolveUpdateNotice({ desktop: { available: attention.kind !== 'none', version }, ota });
  if (notice.kind === 'none') return null;
  const isDesktop = notice.kind === 'desktop';
  const words = isDesktop ? desktopWords(attention, notice.version) : otaWords(ota.message);

  const row = (
    <View style={styles.row} testID="update-notice">
      <Icon
        name={words.isTrouble ? 'alert-circle' : 'arrow-up-circle'}
        size={20}
        color={words.isTrouble ? colors.warningCritical : colors.success}
      />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.title}>
          {words.title}
        </Text>
        <Text numberOfLines={2} style={styles.subtitle}>
          {words.subtitle}
        </Text>
      </View>
      <Button label={words.action} size="compact" onPress={isDesktop ? openUpdateDialog : reloadApp} />
    </View>
  );

  if (variant === 'inline') return <View style={styles.inline}>{row}</View>;
  return (
    <View style={styles.floating}>
      <GlassSurface style={styles.glass}>{row}</GlassSurface>
    </View>
  );
}

function openUpdateDialog(): void {
  storage.getState().setShowDesktopUpdateModal(true);
}

function desktopWords(attention: UpdateAttention, version: string | null): NoticeWords {
  if (attention.kind === 'install-blocked') {
    return {
      title: t('updateBanner.desktopInstallBlockedTitle'),
      subtitle: t('updateBanner.desktopInstallBlockedBody'),
      action: t('updateBanner.desktopInstallDetails'),
      isTrouble: true,
    };
  }
  if (attention.kind === 'not-applied') {
    return {
      title: t('updateBanner.desktopUpdateNotApplied'),
      subtitle: t('updateBanner.desktopUpdateNotAppliedReason', { reason: attention.failure.reason }),
      action: t('updateBanner.desktopUpdateRetry'),
      isTrouble: true,
    };
  }
  return {
    title: t('updateBanner.desktopUpdateAvailable'),
    subtitle: t('updateBanner.desktopUpdateSubtitle', { version: version ?? '' }),
    action: t('updateBanner.confirmUpdate'),
    isTrouble: false,
  };
}

function otaWords(message: string | null): NoticeWords {
  return {
    title: t('updateBanner.updateAvailable'),
    subtitle: message || t('updateBanner.readyToRestart'),
    action: t('updateBanner.restartNow'),
    isTrouble: false,
  };
}

const styles = StyleSheet.create((theme) => ({
  inline: {
    marginHorizontal: ui.space[3],
    marginVertical: ui.space[2],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  floating: { marginHorizontal: ui.space[3], marginTop: ui.space[2] },
  glass: { borderRadius: ui.radius.card },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], padding: ui.space[3] },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
