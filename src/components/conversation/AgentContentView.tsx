/** The transcript above the composer, kept clear of the screen's bottom edge and of the soft keyboard. */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useJsTabBarReserve, useWobbaTabBarInset } from '@/components/navigation/tabBarInset';
import { AboveKeyboard } from '@/components/ui/layout/AboveKeyboard';
import { noteInputHeight } from '@/components/ui/toast/toastPresenter';
import { useWindowValue } from '@/hooks/useWindowValue';
import { isTyping } from '@/platform/fullWindow';
import { useKeyboardVisible } from '@/platform/softKeyboard';

/** This much content stays visible above a soft keyboard, such as a request's answers: queued messages give way. */
const CONTENT_ABOVE_KEYBOARD = 112;
/** In a lower window, as on a phone that lies on its side, only the input fits above the keyboard. */
const ROOM_FOR_BOTH = 340;

export function AgentContentView({
  content,
  coveredTop = 0,
  input,
  below,
}: {
  content: ReactNode;
  /** The height of whatever covers the content. The input stays out of it for as long as it can shrink. */
  coveredTop?: number;
  /** This stays the same element when `below` appears or disappears, so that the soft keyboard stays open. */
  input: ReactNode;
  /** Fills the lower half, so that the input moves up to the middle. */
  below?: ReactNode;
}) {
  const { bottom } = useSafeAreaInsets();
  const reserve = useJsTabBarReserve();
  // `reserve` includes the safe area.
  const edge = Math.max(0, bottom - reserve) + useWobbaTabBarInset();
  const [isTypingAbove, setTypingAbove] = useState(false);
  const isKeyboardVisible = useKeyboardVisible();
  const hasRoom = useWindowValue(({ height }) => height >= ROOM_FOR_BOTH);
  const minHeight = coveredTop + (isKeyboardVisible && hasRoom ? CONTENT_ABOVE_KEYBOARD : 0);
  return (
    <View style={[styles.fill, { paddingBottom: edge }]}>
      <AboveKeyboard safeBottom={edge} reservedBelow={reserve}>
        <View style={below ? styles.upperHalf : styles.fill}>
          <View
            // A button that gets the focus must not move while it is pressed.
            onFocus={() => isTyping() && setTypingAbove(true)}
            style={below ? styles.beforeMiddle : [styles.fill, { minHeight }]}
          >
            {content}
          </View>
          <View
            onFocus={() => setTypingAbove(false)}
            onLayout={({ nativeEvent }) => noteInputHeight(reserve + edge + nativeEvent.layout.height)}
            // Whoever edits a message needs the little room above a soft keyboard for it.
            style={[styles.input, isKeyboardVisible && isTypingAbove && styles.away]}
            testID="composer-area"
          >
            {input}
          </View>
        </View>
        {below && <View style={styles.fill}>{below}</View>}
      </AboveKeyboard>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
  // In a low window, the text field and the send button stay visible, since they come last.
  input: { flexShrink: 1, minHeight: 0, justifyContent: 'flex-end' },
  away: { display: 'none' },
  // This part grows if an open keyboard leaves too little room. Its open menus must cover the lower half.
  upperHalf: { flexShrink: 1, minHeight: '50%', zIndex: 1 },
  // This shrinks before the input does. What no longer fits wraps into a second column, out of sight.
  beforeMiddle: { flexGrow: 1, flexShrink: 1000, minHeight: 0, flexWrap: 'wrap', overflow: 'hidden' },
});
