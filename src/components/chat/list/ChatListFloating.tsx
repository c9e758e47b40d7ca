/** The controls that float over the chat list. */

import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { ToolGroupItem } from '@/sync/transcript/items/toolGroup';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { MotionView } from '../MotionView';
import type { Motion } from '../motion';
import { formatToolGroupSummary } from '../steps/toolSteps';

const FADE_MS = 140;
/** A sync that ends sooner shows no banner. */
const SYNCING_DELAY_MS = 800;
const BUTTON_SLOP = 8;

const GROW_IN: Motion = {
  from: { opacity: 0, scale: 0.9 },
  to: { opacity: 1, scale: 1 },
  durationMs: FADE_MS,
};
const FADE_IN: Motion = { from: { opacity: 0 }, to: { opacity: 1 }, durationMs: FADE_MS };
const FADE_OUT: Motion = { from: FADE_IN.to, to: FADE_IN.from, durationMs: FADE_MS };

export function CollapseGroupBar({
  group,
  top,
  onPress,
}: {
  group: ToolGroupItem;
  top: number;
  onPress: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const summary = formatToolGroupSummary(group.summary);
  return (
    <View pointerEvents="box-none" style={[styles.topEdge, { top }]}>
      <PlainPressable
        aria-label={summary}
        aria-expanded
        testID="chat-collapse-group"
        onPress={onPress}
        style={[styles.raised, styles.pill]}
      >
        <Icon name="chevron-down" size={14} color={textSecondary} />
        <Icon name="terminal-outline" size={14} color={textSecondary} />
        <Text numberOfLines={1} style={styles.caption}>
          {summary}
        </Text>
      </PlainPressable>
    </View>
  );
}

/** Stacks the controls at the list's bottom edge. */
export function BottomEdge({ children }: { children: ReactNode }) {
  return (
    <View pointerEvents="box-none" style={styles.bottomEdge}>
      {children}
    </View>
  );
}

export function ScrollToBottomButton({ visible, onPress }: { visible: boolean; onPress: () => void }) {
  const { theme } = useUnistyles();
  if (!useLagging(visible, 0) && !visible) return null;
  return (
    <MotionView motion={visible ? GROW_IN : FADE_OUT}>
      <PlainPressable
        aria-label={t('chatList.scrollToBottom')}
        testID="chat-scroll-to-bottom"
        hitSlop={BUTTON_SLOP}
        onPress={onPress}
        style={[styles.raised, styles.button]}
      >
        <Icon name="arrow-down" size={18} color={theme.colors.text} />
      </PlainPressable>
    </MotionView>
  );
}

export function SyncingBanner({ visible }: { visible: boolean }) {
  if (!useLagging(visible, SYNCING_DELAY_MS)) return null;
  return (
    <MotionView motion={visible ? FADE_IN : FADE_OUT} pointerEvents="none">
      <View role="status" style={[styles.raised, styles.pill]}>
        <ActivityIndicator size="small" />
        <Text style={styles.caption}>{t('chatList.syncingMessages')}</Text>
      </View>
    </MotionView>
  );
}

/** Follows a flag with a delay: true once the flag has been set for `delayMs`, false once the fade-out has ended. */
function useLagging(flag: boolean, delayMs: number): boolean {
  const [lagging, setLagging] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLagging(flag), flag ? delayMs : FADE_MS);
    return () => clearTimeout(timer);
  }, [flag, delayMs]);
  return lagging;
}

const styles = StyleSheet.create((theme) => ({
  topEdge: {
    ...chatColumn,
    position: 'absolute',
    alignItems: 'flex-start',
    paddingHorizontal: ui.space[4],
    paddingTop: ui.space[2],
  },
  bottomEdge: {
    position: 'absolute',
    right: 0,
    bottom: ui.space[3],
    left: 0,
    alignItems: 'center',
    gap: ui.space[2],
  },
  raised: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surface,
    boxShadow: '0 2px 8px rgba(0,0,0,0.12)',
  },
  pill: {
    flexDirection: 'row',
    gap: ui.space[2],
    maxWidth: '100%',
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
  },
  button: { width: 36, height: 36, ...hitArea(BUTTON_SLOP) },
  caption: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
}));
