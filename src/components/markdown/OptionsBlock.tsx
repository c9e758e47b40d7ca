/** The answers that an agent suggests. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

type OptionsBlockProps = {
  items: readonly string[];
  selectable: boolean;
  /** Without it, nobody can answer, and the cards only show what was suggested. */
  onOptionPress?: (option: { title: string }) => void;
};

export function RenderOptionsBlock({ items, selectable, onOptionPress }: OptionsBlockProps) {
  return (
    <View style={styles.options}>
      {items.map((title, index) => (
        <PlainPressable
          key={index}
          onPress={onOptionPress && (() => onOptionPress({ title }))}
          feedback="fill"
          pressedStyle={styles.pressed}
          style={styles.option}
        >
          <Text selectable={selectable} style={styles.title}>
            {title}
          </Text>
        </PlainPressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  options: { gap: ui.space[2], marginVertical: ui.space[2] },
  option: {
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panel,
  },
  pressed: { opacity: 0.7, backgroundColor: theme.colors.chat.panelLow },
  title: { ...ui.type.body },
}));
