/** Message bubbles and card rows, and the contexts that limit the width of their content. */
import { createContext, type ReactNode, use } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useWindowValue } from '@/hooks/useWindowValue';
import { ui } from '@/theme/sizeTokens';
import { WOBBA_COLUMN_GUTTER, wobbaBubbleMaxWidth } from './bubbleWidth';
import { MessageMenuSurface, type MessageMenuSurfaceProps } from './MessageMenuSurface';

/**
 * The bubbles' width, not the column's own: while a window wider than the reading column is resized, no bubble renders.
 */
const ColumnBubbleWidth = createContext<number | null>(null);
const EnclosingBubbleWidth = createContext<number | null>(null);

/** `width` is the column's, which is unknown until it is measured. */
export function WobbaColumnWidthProvider({
  width,
  children,
}: {
  width?: number | null;
  children: ReactNode;
}) {
  return <ColumnBubbleWidth value={width ? wobbaBubbleMaxWidth(width) : null}>{children}</ColumnBubbleWidth>;
}

export function useWobbaBubbleMaxWidth(): number {
  const inColumn = use(ColumnBubbleWidth);
  return useWindowValue((window) => inColumn ?? wobbaBubbleMaxWidth(window.width));
}

/** Null outside an agent's bubble. */
export function useOptionalWobbaBubbleMaxWidth(): number | null {
  return use(EnclosingBubbleWidth);
}

export function WobbaAgentBubble({ fill, style, ...surface }: MessageMenuSurfaceProps & { fill?: boolean }) {
  const width = useWobbaBubbleMaxWidth();
  return (
    <EnclosingBubbleWidth value={width}>
      <MessageMenuSurface
        {...surface}
        style={[wobbaBubbleStyles.agent, fill ? { width, maxWidth: width } : { maxWidth: width }, style]}
      />
    </EnclosingBubbleWidth>
  );
}

/** Gives a card the place and the width of an agent's widest bubble. */
export function WobbaCardRow({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const width = useWobbaBubbleMaxWidth();
  return (
    <View style={[wobbaCardRowStyle, style]}>
      <View style={{ width, maxWidth: '100%' }}>{children}</View>
    </View>
  );
}

const wobbaCardRowStyle: ViewStyle = {
  marginHorizontal: WOBBA_COLUMN_GUTTER,
  alignSelf: 'stretch',
  alignItems: 'flex-start',
};

export const wobbaBubbleStyles = StyleSheet.create((theme) => ({
  agent: {
    alignSelf: 'flex-start',
    flexShrink: 1,
    minWidth: 0,
    borderRadius: ui.radius.card,
    borderTopLeftRadius: ui.space[1],
    // The border is subtracted, so that the bubble is as large as a user's bubble with the same content.
    paddingHorizontal: ui.space[3] - StyleSheet.hairlineWidth,
    paddingVertical: ui.space[2] - StyleSheet.hairlineWidth,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  user: {
    flexShrink: 1,
    minWidth: 0,
    borderRadius: ui.radius.card,
    borderTopRightRadius: ui.space[1],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    backgroundColor: theme.colors.accent.subtle,
  },
}));
