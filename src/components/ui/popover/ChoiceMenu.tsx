/** A list in a popover from which the user chooses one entry. */
import type { RefObject } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Icon } from '../icons/Icon';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { FloatingPopover } from './FloatingPopover';
import { popoverListStyles } from './popoverListStyles';

const WIDTH = 240;
/** High enough for eleven rows, if the window has room for them. */
const MAX_HEIGHT = 500;

/**
 * The menu holds no state of its own: the caller owns `visible` and `chosen` and must update both
 * in the callbacks. A press on the entry that is already checked also reports a choice.
 */
export function ChoiceMenu<Key extends string | null>({
  visible,
  anchorRef,
  onClose,
  choices,
  chosen,
  onChoose,
  testID,
}: {
  visible: boolean;
  anchorRef: RefObject<View | null>;
  onClose: () => void;
  /**
   * Keys must differ from each other, as they identify the rows for React and decide by `===`
   * which one is checked. An entry may have the key null, and its test ID then ends in `-all`.
   */
  choices: readonly { key: Key; label: string }[];
  chosen: Key;
  onChoose: (key: Key) => void;
  testID: string;
}) {
  const { textLink } = useUnistyles().theme.colors;
  return (
    <FloatingPopover
      visible={visible}
      anchorRef={anchorRef}
      onClose={onClose}
      width={WIDTH}
      maxHeight={MAX_HEIGHT}
      placement="bottom-start"
      testID={testID}
    >
      <View role="radiogroup" style={popoverListStyles.list}>
        {choices.map(({ key, label }) => (
          <PlainPressable
            key={key ?? ''}
            role="radio"
            aria-checked={key === chosen}
            feedback="fill"
            onPress={() => {
              // The close request goes out first, so anything that `onChoose` sets or opens comes
              // after it and isn't undone by `onClose`.
              onClose();
              onChoose(key);
            }}
            style={popoverListStyles.row}
            testID={`${testID}-${key ?? 'all'}`}
          >
            <Text numberOfLines={1} style={[styles.label, key === chosen && semiBoldText()]}>
              {label}
            </Text>
            {key === chosen && <Icon name="checkmark" size={18} color={textLink} />}
          </PlainPressable>
        ))}
      </View>
    </FloatingPopover>
  );
}

/**
 * The label takes the free width, which pushes the check mark to the end of the row. With
 * `minWidth: 0` it can shrink below its text's width, so a long label is cut to one line.
 */
const styles = StyleSheet.create((theme) => ({
  label: { ...ui.type.bodySmall, flex: 1, minWidth: 0, color: theme.colors.text },
}));
