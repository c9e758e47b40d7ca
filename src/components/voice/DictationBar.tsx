/** The visible part of `VoiceAssistantStatusBar`. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import {
  cancelStoppingSpeechToText,
  dismissSpeechToTextError,
  retrySpeechToText,
  stopSpeechToText,
} from '@/realtime/RealtimeSession';
import { stopCancelUnlocksInMs } from '@/realtime/stopCancelUnlock';
import { useRealtimeMode, useRealtimeStatus } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { VoiceAssistantStatusBarProps } from './VoiceAssistantStatusBar';
import { isTranscribing, type VoiceState, voiceBarPresentation } from './voiceDisplay';

/**
 * One number per variant serves twice for the close button, as its `hitSlop` and as the argument
 * of `styles.closeReach`. Change it here, so that the two keep the same reach.
 */
const CLOSE_SLOP = { full: 10, sidebar: 8 };
/** The bar itself shows the failure. */
const ignore = () => {};

/**
 * Everything shown follows from the status and mode in the store; the bar keeps no state of its
 * own. A press only calls the session, and the bar changes once the store does. `style` counts
 * only for the sidebar variant, while `onChatCanvas` works for both.
 */
export function DictationBar({
  variant = 'full',
  onChatCanvas = false,
  style,
}: VoiceAssistantStatusBarProps) {
  const { colors } = useUnistyles().theme;
  const state: VoiceState = { status: useRealtimeStatus(), mode: useRealtimeMode() };
  const { dot, isPulsing, text } = voiceBarPresentation(state);
  const isFull = variant === 'full';
  // Worked out for both variants, but only the full bar has room to show it.
  const hint = hintOf(state);
  // Null means that there is no separate close button. The compact row then draws a plain cross
  // inside the main pressable, where a press on it is a press of the bar.
  const close = closeOf(state);

  // The two pressables are siblings and not nested, so a press on the close button doesn't also
  // run `pressBar`.
  return (
    <View style={[styles.bar, onChatCanvas && styles.onCanvas, !isFull && style]} testID="voice-status-bar">
      <PlainPressable
        feedback="fill"
        hitSlop={isFull ? 10 : 5}
        onPress={() => pressBar(state)}
        style={[styles.press, isFull ? styles.full : styles.compact]}
        testID="voice-status-press"
      >
        <StatusDot size={8} color={colors.status[dot]} isPulsing={isPulsing} />
        <Icon name="mic" size={16} color={colors.text} />
        <Text accessibilityLiveRegion="polite" numberOfLines={1} style={isFull ? styles.text : styles.small}>
          {t(text)}
        </Text>
        {isFull && hint && (
          <Text numberOfLines={1} style={styles.hint}>
            {hint}
          </Text>
        )}
        {!isFull && !close && <Icon name="close" size={14} color={colors.text} />}
      </PlainPressable>
      {close && (
        <PlainPressable
          accessibilityLabel={close.label}
          hitSlop={CLOSE_SLOP[variant]}
          onPress={close.run}
          style={[styles.close, styles.closeReach(CLOSE_SLOP[variant])]}
          testID="voice-status-close"
        >
          <Icon name="close" size={isFull ? 16 : 14} color={colors.text} />
        </PlainPressable>
      )}
    </View>
  );
}

/**
 * While transcribing, a press cancels only once `stopCancelUnlocksInMs` has come down to 0, so
 * that the second tap of a double tap on a recording bar doesn't throw the take away. The tests
 * expect no call 2000 ms into a stop and a cancel at 3000 ms. While connecting before a recording,
 * a press does nothing.
 */
function pressBar(state: VoiceState): void {
  if (state.status === 'error') retrySpeechToText().catch(ignore);
  else if (state.status === 'connected') stopSpeechToText().catch(ignore);
  else if (isTranscribing(state) && stopCancelUnlocksInMs() === 0) cancelStoppingSpeechToText();
}

/**
 * Only the two states in which a press acts at once have a hint.
 */
function hintOf({ status }: VoiceState): string | null {
  if (status === 'connected') return t('i18nLive.tapEnd');
  return status === 'error' ? t('status.tapToRetry') : null;
}

/**
 * Unlike a press of the bar, cancelling here has no waiting time, because this button does nothing
 * else. While recording the result is null, since the bar itself stops it.
 */
function closeOf(state: VoiceState): { label: string; run: () => void } | null {
  if (state.status === 'error') return { label: t('modals.close'), run: dismissSpeechToTextError };
  return isTranscribing(state) ? { label: t('common.cancel'), run: cancelStoppingSpeechToText } : null;
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'stretch',
    height: ui.control.compact,
    backgroundColor: theme.colors.surfaceHighest,
  },
  onCanvas: { backgroundColor: theme.colors.chat.panel },
  press: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    height: '100%',
    minWidth: 0,
  },
  full: { paddingHorizontal: ui.space[4] },
  compact: { paddingHorizontal: ui.space[3] },
  text: { ...ui.type.bodySmall, ...semiBoldText(), flex: 1, color: theme.colors.text },
  small: { ...ui.type.caption, ...semiBoldText(), flex: 1, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.text, opacity: 0.8 },
  close: { paddingRight: ui.space[4], paddingLeft: ui.space[2] },
  // A function, because the slop depends on the variant: 10 for the full bar, 8 for the sidebar.
  closeReach: (slop: number) => hitArea(slop),
}));
