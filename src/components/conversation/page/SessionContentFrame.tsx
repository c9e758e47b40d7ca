/** What lies below a conversation's header: first the status strip, then the conversation. */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';

export function SessionContentFrame({
  floatingInset,
  status,
  contentRight = 0,
  buttonLeft = 0,
  buttonBottom = 0,
  children,
}: {
  /** How much a floating header covers; null below one that stands in a place of its own. */
  floatingInset: number | null;
  status?: ReactNode;
  /** Kept free at the right of the strip, for what stands beside the conversation. */
  contentRight?: number;
  /** Kept free at its left, for the button that stands there when there is no header. */
  buttonLeft?: number;
  /** Where that button ends, over the top of the conversation. */
  buttonBottom?: number;
  /** The conversation scrolls under a floating header and its strip, and keeps `topInset` free itself. */
  children: (topInset: number | null) => ReactNode;
}) {
  const [measured, setMeasured] = useState(0);
  const isFloating = floatingInset !== null;
  const strip = !!status && (
    <View
      onLayout={({ nativeEvent }) => setMeasured(Math.round(nativeEvent.layout.height))}
      style={[
        styles.strip,
        isFloating
          ? [styles.floating, { top: floatingInset, right: contentRight }]
          : { marginLeft: buttonLeft, marginRight: contentRight },
      ]}
    >
      {status}
    </View>
  );
  const stripHeight = status ? measured : 0;
  const coveredByButton = buttonBottom > 0 ? Math.max(0, buttonBottom - stripHeight) : null;
  // Side by side on the page: a floating header fades out what lies in the body, and not the strip.
  return (
    <>
      {strip}
      <View style={styles.body}>{children(isFloating ? floatingInset + stripHeight : coveredByButton)}</View>
    </>
  );
}

const styles = StyleSheet.create({
  strip: { zIndex: 999, pointerEvents: 'box-none' },
  floating: { position: 'absolute', left: 0 },
  body: { flex: 1, minHeight: 0, flexDirection: 'row' },
});
