/** The answers that an agent suggests. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

type OptionsBlockProps = {
  items: readonly string[];
  selectable: boolean;
  /**
   * Without it, nobody can answer, and the cards only show what was suggested. While the promise that it returns is
   * pending, the same option isn't sent again.
   */
  onOptionPress?: (option: { title: string }) => unknown;
};

export function RenderOptionsBlock({ items, selectable, onOptionPress }: OptionsBlockProps) {
  const { run } = useAction({ parallelRows: true });
  const send = (title: string) => void run(async () => onOptionPress?.({ title }), { row: title });
  return (
    <View style={styles.options}>
      {items.map(revealHidden).map((title, index) => (
        <PlainPressable
          key={index}
          onPress={onOptionPress && (() => send(title))}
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
