/** A dialog that offers one of several choices, and closes with it. */
import { ScrollView } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

export function ChoiceModal({
  title,
  choices,
  chosenId,
  onSelect,
  onClose,
}: {
  title: string;
  choices: readonly { id: string; label: string }[];
  chosenId: string;
  onSelect: (id: string) => void;
  onClose: () => void;
}) {
  const { textLink } = useUnistyles().theme.colors;
  return (
    <Surface border padding={0} style={styles.dialog} testID="choice-dialog">
      <AppModalHeader title={title} onClose={onClose} />
      <ScrollView style={styles.list} contentContainerStyle={styles.content}>
        {choices.map(({ id, label }) => (
          <PlainPressable
            key={id}
            role="radio"
            aria-checked={id === chosenId}
            feedback="fill"
            onPress={() => {
              onClose();
              onSelect(id);
            }}
            style={styles.row}
            testID={`choice-${id}`}
          >
            <Text style={styles.label}>{label}</Text>
            {id === chosenId && <Icon name="checkmark" size={18} color={textLink} />}
          </PlainPressable>
        ))}
      </ScrollView>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  dialog: { width: 320, maxWidth: '100%', overflow: 'hidden', borderRadius: ui.radius.dialog },
  list: { flexGrow: 0, maxHeight: 380 },
  content: { padding: ui.space[2] },
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
  },
  label: { ...ui.type.body, flex: 1, minWidth: 0, color: theme.colors.text },
}));
