/** The area below a conversation's header: the status strip, then the conversation. */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

/** The messages and the composer have this distance from the edges themselves. */
const TEXT_INSET = ui.space[4];

export function SessionContentFrame({
  floatingInset,
  status,
  statusTop = 0,
  contentRight = 0,
  buttonRight = 0,
  buttonBottom = 0,
  children,
}: {
  /** The height that a floating header covers, or null if the header doesn't float. */
  floatingInset: number | null;
  status?: ReactNode;
  /** The height above the strip that the screen's status bar covers, if there is no header. */
  statusTop?: number;
  /** The space at the right of the strip for what is beside the conversation. */
  contentRight?: number;
  /** The right edge of the button that replaces the header. The strip and the text begin after it. */
  buttonRight?: number;
  /** The lower edge of that button, which covers the top of the conversation. */
  buttonBottom?: number;
  /** The conversation scrolls under a floating header and its strip, and must keep `topInset` free itself. */
  children: (topInset: number | null) => ReactNode;
}) {
  const [measured, setMeasured] = useState(0);
  const isFloating = floatingInset !== null;
  // Without notices, the conversation reaches up to the screen's edge.
  const stripTop = measured > 0 ? statusTop : 0;
  const strip = !!status && (
    <View
      onLayout={({ nativeEvent }) => setMeasured(Math.round(nativeEvent.layout.height))}
      style={[
        styles.strip,
        isFloating
          ? [styles.floating, { top: floatingInset, right: contentRight }]
          : { marginTop: stripTop, marginLeft: buttonRight, marginRight: contentRight },
      ]}
    >
      {status}
    </View>
  );
  const stripHeight = status ? measured : 0;
  // A button without `buttonRight` belongs to the conversation, and moves down with it.
  const aboveBody = buttonRight > 0 ? stripTop + stripHeight : 0;
  const coveredByButton = buttonBottom > 0 ? Math.max(0, buttonBottom - aboveBody) : null;
  const side = Math.max(0, buttonRight - TEXT_INSET);
  // The strip is no child of the body, since a floating header fades out everything in the body.
  return (
    <>
      {strip}
      <View style={[styles.body, { paddingHorizontal: side }]}>
        {children(isFloating ? floatingInset + stripHeight : coveredByButton)}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  strip: { zIndex: 999, pointerEvents: 'box-none' },
  floating: { position: 'absolute', left: 0 },
  body: { flex: 1, minHeight: 0, flexDirection: 'row' },
});
