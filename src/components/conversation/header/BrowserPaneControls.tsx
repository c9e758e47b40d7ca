/** The button for the browser pane beside a conversation, and the hint that an agent is using the closed pane. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassAction } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { showToast } from '@/components/ui/toast/toast';
import {
  isAgentDrivingPane,
  shouldShowDrivingHint,
  shouldShowWobbaPaneToggle,
} from '@/sync/browserPane/activationPolicy';
import { logPane } from '@/sync/browserPane/paneHost';
import { getCefBrowserPaneState, useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { confirmedTabs } from '@/sync/browserPane/paneTabs';
import { toggleCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { errorText } from '@/utils/errorText';

const ACTIVE_COLOR = '#34C759';

/**
 * Joins two stores: one holds the session's pane and its tabs, the other whether the session is
 * thinking. A session without a pane counts as closed, and a session that isn't in the storage as
 * not thinking. Both the button and the hint read this hook, so they agree on the state.
 */
export function useWobbaPaneState(sessionId: string): { open: boolean; driving: boolean } {
  const pane = useCefBrowserPaneStore(({ bySessionId }) => bySessionId.get(sessionId));
  const thinking = useStorage(({ sessions }) => sessions.get(sessionId)?.thinking === true);
  return {
    open: pane?.open ?? false,
    driving: isAgentDrivingPane({ thinking, tabs: confirmedTabs(pane?.tabs) }),
  };
}

export function WobbaPaneToggle({ sessionId, local }: { sessionId: string; local: boolean }) {
  const { colors } = useUnistyles().theme;
  const { open } = useWobbaPaneState(sessionId);
  // The return comes after the hooks, because React needs the same hooks in every render even when
  // nothing is shown.
  if (!shouldShowWobbaPaneToggle({ local })) return null;
  return (
    <GlassAction
      label={t('i18nWobba.browserSidebar')}
      onPress={() => setPaneOpen(sessionId, !open)}
      testID="header-browser"
    >
      <Icon name="dock-right" size={20} color={open ? ACTIVE_COLOR : colors.text} />
    </GlassAction>
  );
}

export function WobbaBrowserDrivingHint({ sessionId, local }: { sessionId: string; local: boolean }) {
  const { colors } = useUnistyles().theme;
  const pane = useWobbaPaneState(sessionId);
  // The policy gets `local` together with `open` and `driving`, so the rule for showing the hint
  // stays in one place. The hint can only open the pane, whereas the button above switches it both
  // ways.
  if (!shouldShowDrivingHint({ local, ...pane })) return null;
  return (
    <View style={styles.row}>
      <PlainPressable
        onPress={() => setPaneOpen(sessionId, true)}
        style={styles.hint}
        testID="browser-driving-hint"
      >
        <Icon name="globe-outline" size={14} color={colors.text} />
        <Text style={styles.text}>{t('i18nWobba.browserDrivingHint')}</Text>
      </PlainPressable>
    </View>
  );
}

/**
 * Returns without waiting for the pane. A failure therefore has to be handled here, since the
 * press handlers that call this wouldn't see it.
 */
export function setPaneOpen(sessionId: string, open: boolean): void {
  logPane(`wobba pane ${open ? 'open' : 'close'} session=${sessionId}`);
  toggleCefBrowserPane(open, undefined, sessionId).catch((error) => {
    logPane(`wobba pane toggle failed: ${errorText(error)}`, 'error');
    // Read from the store at the time of the failure, because the pane may be open in spite of the
    // error. The user gets a toast only if the pane was meant to open and is still closed; a
    // failure to close it is just logged.
    const isOpen = getCefBrowserPaneState().bySessionId.get(sessionId)?.open;
    if (open && !isOpen) showToast({ type: 'error', title: t('i18nOther.browserUnavailable') });
  });
}

/**
 * The row is wider than the hint at its centre. With 'box-none' it takes no presses itself, so
 * those beside the hint reach what lies beneath.
 */
const styles = StyleSheet.create((theme) => ({
  row: { alignItems: 'center', paddingVertical: ui.space[1], pointerEvents: 'box-none' },
  hint: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: ui.space[3],
    paddingVertical: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHigh,
  },
  text: { fontSize: 13, lineHeight: 18, color: theme.colors.text },
}));
