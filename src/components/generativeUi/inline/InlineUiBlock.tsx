/** An interactive panel in an agent's reply. */
import { memo } from 'react';
import { Pressable } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { useOptionalWobbaBubbleMaxWidth } from '@/components/ui/bubble/WobbaBubble';
import { ui } from '@/theme/sizeTokens';
import type { InlineUiActions } from '../inlineUiActions';
import { pieceStyles } from '../pieces/pieceStyles';
import { useOwnWidth } from '../useOwnWidth';
import { Fallback } from './InlineUiFallback';
import { InlineUiPanel } from './InlineUiPanel';

type InlineUiBlockProps = {
  source: string;
  incomplete: boolean;
  actions: InlineUiActions;
  /** The panel's index among the equal ones of its text. */
  index?: number;
};

const BUBBLE_PADDING = ui.space[3];

export const InlineUiBlock = memo(function InlineUiBlock({
  source,
  incomplete,
  actions,
  index = 0,
}: InlineUiBlockProps) {
  // With the wrong height at first, the panel would make the chat's list correct its offset, as if the user had
  // scrolled.
  const bubbleWidth = useOptionalWobbaBubbleMaxWidth();
  const { width, view } = useOwnWidth(bubbleWidth === null ? 0 : bubbleWidth - 2 * BUBBLE_PADDING);
  const openMenu = useCardLongPress();
  return (
    // Otherwise a long press would select the reply's text below the panel, together with all values that the user has
    // set.
    <Pressable
      {...view}
      accessible={false}
      tabIndex={-1}
      onLongPress={openMenu}
      style={[pieceStyles.panel, styles.panel]}
      testID="inline-ui"
    >
      {incomplete ? (
        <Fallback source={source} streaming />
      ) : (
        <InlineUiPanel
          source={source}
          actions={actions}
          index={index}
          width={Math.max(0, width - 2 * ui.space[4])}
        />
      )}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  // Only the controls of the panel can be pressed.
  panel: { cursor: 'auto' },
});
