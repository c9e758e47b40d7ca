/** Something that can be installed or connected, with its icon, its name, a description, and one action at the end. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { hoverStyle } from './hoverFill';
import { PlainPressable } from './PlainPressable';
import { Text } from './Text';

export const CATALOGUE_ICON_SIZE = ui.control.default;

/** The least width of the text, in points. If the row's end leaves it less, the end moves below. */
const WORDS_MIN_WIDTH = 130;

export function CatalogueRow({
  icon,
  name,
  badges,
  text,
  textLines = 2,
  children,
  end,
  state,
  onPress,
  testID,
}: {
  /** `CATALOGUE_ICON_SIZE` points wide. */
  icon: ReactNode;
  name: string;
  /** Shown beside the name. */
  badges?: ReactNode;
  text?: string;
  textLines?: number;
  /** Shown below the text. */
  children?: ReactNode;
  /** A small button or a switch. */
  end?: ReactNode;
  /** A word at the end of the row, in place of a control. Pressing it presses the row. */
  state?: ReactNode;
  onPress?: () => void;
  testID?: string;
}) {
  return (
    <View style={styles.row} testID={testID}>
      {onPress && (
        // This button lies beneath the row's content, since a button must not contain another one.
        <PlainPressable
          feedback="fill"
          accessibilityLabel={name}
          onPress={onPress}
          style={[StyleSheet.absoluteFill, styles.press]}
        />
      )}
      <View pointerEvents="none">{icon}</View>
      <View pointerEvents="box-none" style={styles.body}>
        <View pointerEvents="none" style={styles.words}>
          <View style={styles.title}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            {badges}
          </View>
          {!!text && (
            <Text numberOfLines={textLines} style={styles.text}>
              {text}
            </Text>
          )}
          {children}
        </View>
        {end && <View style={styles.end}>{end}</View>}
        {state && (
          <View pointerEvents="none" style={styles.state}>
            {state}
          </View>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: 72,
    padding: ui.space[3],
  },
  press: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'transparent',
    borderRadius: ui.radius.card,
    ...hoverStyle({ borderColor: theme.colors.divider }),
  },
  body: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[3],
    rowGap: ui.space[2],
  },
  end: { maxWidth: '100%' },
  state: { maxWidth: '100%' },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: WORDS_MIN_WIDTH, minWidth: 0 },
  // A badge that has no room beside the name wraps below it.
  title: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    rowGap: ui.space[1],
  },
  name: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  text: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
