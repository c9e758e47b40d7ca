/** A bubble with the toolbar under it. Where there is a mouse, the toolbar shows only under the pointer or the focus. */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { Text } from '@/components/ui/Text';
import { useHoverReveal } from '@/hooks/useHoverReveal';
import { formatMoment } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';
import { useArticle } from '../speaker';
import { TURN_ACTION_GAP, TURN_ACTION_SIZE, TurnActionButton, type TurnButton } from './TurnActionButton';

const TOOLBAR_GAP = 2;

type TurnFrameProps = {
  side: 'user' | 'agent';
  createdAt: number;
  buttons: readonly TurnButton[];
  /** The bubble can't be focused: the keyboard's menu key opens its menu from the toolbar. */
  menuEntries: () => ContextMenuEntry[];
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

export function TurnFrame({ side, createdAt, buttons, menuEntries, style, children }: TurnFrameProps) {
  const { hovered, alwaysReveal, hoverProps } = useHoverReveal();
  const onContextMenu = useContextMenuTrigger(menuEntries);
  const showsProgress = buttons.some(({ done, disabled }) => done || disabled);
  const time = (
    <Text numberOfLines={1} style={styles.time}>
      {formatMoment(createdAt)}
    </Text>
  );
  return (
    <View
      {...useArticle(side, createdAt)}
      style={[styles.frame, styles[side], style]}
      testID={`${side}-message`}
      {...hoverProps}
    >
      {children}
      <View
        style={[styles.toolbar, !(alwaysReveal || hovered || showsProgress) && styles.concealed]}
        {...{ onContextMenu }}
      >
        {side === 'user' && time}
        {buttons.map((button) => (
          <TurnActionButton key={button.key} button={button} side={side} />
        ))}
        {side === 'agent' && time}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: { marginHorizontal: ui.space[4] },
  user: { alignItems: 'flex-end' },
  agent: { alignItems: 'flex-start' },
  toolbar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: TURN_ACTION_GAP,
    height: TURN_ACTION_SIZE,
    marginTop: TOOLBAR_GAP,
    // Adds up to the margin below a streaming reply, so that nothing moves when that becomes a message.
    marginBottom: ui.space[8] - TURN_ACTION_SIZE - TOOLBAR_GAP,
  },
  // A finger must not press what it can't see.
  concealed: {
    opacity: 0,
    pointerEvents: 'none',
    _web: { '_focus-within': { opacity: 1, pointerEvents: 'auto' } },
  },
  time: { ...ui.type.caption, paddingHorizontal: ui.space[1], color: theme.colors.textSecondary },
}));
