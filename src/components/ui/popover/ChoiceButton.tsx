/** A button that shows the chosen entry of a list, and opens the list. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Icon, type IconName } from '../icons/Icon';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { ChoiceMenu } from './ChoiceMenu';

export function ChoiceButton<Key extends string | null>({
  icon,
  label,
  choices,
  chosen,
  onChoose,
  testID,
}: {
  icon: IconName;
  /** The chosen entry. */
  label: string;
  choices: readonly { key: Key; label: string }[];
  chosen: Key;
  onChoose: (key: Key) => void;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const anchor = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View ref={anchor} style={styles.place}>
      <PlainPressable
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        feedback="fill"
        style={styles.button}
        testID={testID}
      >
        <Icon name={icon} size={ui.space[4]} color={textSecondary} />
        <Text numberOfLines={1} style={styles.label}>
          {label}
        </Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={ui.space[4]} color={textSecondary} />
      </PlainPressable>
      <ChoiceMenu
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setIsOpen(false)}
        choices={choices}
        chosen={chosen}
        onChoose={onChoose}
        testID={`${testID}-menu`}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  place: { alignSelf: 'flex-start', maxWidth: '100%' },
  button: {
    minHeight: ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.card,
  },
  label: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.text },
}));
