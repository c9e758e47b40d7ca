/**
 * The controls over a conversation: buttons to leave it where there is no header, and the hint while files are dragged
 * over it.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { postPaneBridgeMessage } from '@/platform/paneBridge';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const PANE_CLOSE_MARGIN = 10;

/** Closes the page's tab in the desktop's browser pane. The page can't do that itself, so it asks the app's window. */
export function PaneCloseButton() {
  const closeTab = () =>
    postPaneBridgeMessage('close-pane-tab', { url: window.location.href, t: Date.now() });
  return (
    <IconButton
      icon="close"
      size={16}
      label={t('i18nWobba.close')}
      hitSlop={ui.space[2]}
      onPress={closeTab}
      style={[styles.round, styles.paneClose]}
      testID="pane-close"
    />
  );
}

export function LandscapeBackButton({ onPress }: { onPress: () => void }) {
  const { top, left } = useSafeAreaInsets();
  return (
    <IconButton
      icon="arrow-back"
      size={22}
      label={t('i18nWobba.back')}
      onPress={onPress}
      style={[styles.round, styles.back, { top: top + ui.space[2], left: left + ui.space[4] }]}
      testID="landscape-back"
    />
  );
}

export function DropOverlay() {
  const { accent } = useUnistyles().theme.colors;
  return (
    <View style={styles.drop} testID="drop-overlay">
      <View style={styles.badge}>
        <Icon name="add" size={28} color={accent.on} />
      </View>
      <View style={styles.dropText}>
        <Text style={styles.dropWords}>{t('i18nWobba.dropFiles')}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  round: {
    position: 'absolute',
    zIndex: 20,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.pill,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panel,
  },
  paneClose: { top: PANE_CLOSE_MARGIN, right: PANE_CLOSE_MARGIN },
  back: { width: ui.control.input, height: ui.control.input },
  drop: {
    ...StyleSheet.absoluteFillObject,
    // This covers every header, whose fade would otherwise be visible through it.
    zIndex: 1000,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    pointerEvents: 'none',
    backgroundColor: theme.colors.overlay.scrim,
  },
  badge: {
    width: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.accent.base,
  },
  dropText: {
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surface,
  },
  dropWords: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
}));
