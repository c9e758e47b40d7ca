/** What became of a request, in the place of its answers. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Icon } from '../icons/Icon';
import { Text } from '../Text';

type RequestOutcomeProps = {
  text: string;
  answered: boolean;
  accessibilityLabel?: string;
  numberOfLines?: number;
  testID?: string;
  textTestID?: string;
};

export function RequestOutcome({
  text,
  answered,
  accessibilityLabel,
  numberOfLines,
  testID,
  textTestID,
}: RequestOutcomeProps) {
  const { theme } = useUnistyles();
  return (
    <View accessibilityLabel={accessibilityLabel} style={styles.line} testID={testID}>
      <Icon
        name={answered ? 'checkmark-circle' : 'remove-circle-outline'}
        size={ui.space[4]}
        color={answered ? theme.colors.success : theme.colors.textSecondary}
        style={styles.glyph}
      />
      <Text numberOfLines={numberOfLines} style={styles.text} testID={textTestID}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  line: { flexDirection: 'row', gap: ui.space[2] },
  glyph: { marginTop: 2 },
  text: { ...ui.type.secondary, flex: 1, minWidth: 0, color: theme.colors.text },
}));
