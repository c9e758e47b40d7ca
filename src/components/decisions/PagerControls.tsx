import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { counterLabel } from '@/attention/decisionViews';
import { IconButton } from '@/components/ui/IconButton';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

type PagerControlsProps = { index: number; count: number; onGo: (index: number) => void };

/** Where the user stands among several pages, and the ways to the next and the previous one. */
export function PagerControls({ index, count, onGo }: PagerControlsProps) {
  if (count <= 1) return null;
  return (
    <View style={styles.pager}>
      <IconButton
        icon="chevron-back"
        label={t('wobbaUi.previous')}
        disabled={index === 0}
        onPress={() => onGo(index - 1)}
        style={styles.button}
        testID="pager-previous"
      />
      <Text style={styles.counter} testID="pager-counter">
        {counterLabel(index, count)}
      </Text>
      <IconButton
        icon="chevron-forward"
        label={t('wobbaUi.next')}
        disabled={index === count - 1}
        onPress={() => onGo(index + 1)}
        style={styles.button}
        testID="pager-next"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // The glyphs stand in line with what lies around, not the areas that are pressed.
  pager: { flexDirection: 'row', alignItems: 'center', marginHorizontal: -ui.space[3] },
  button: { minWidth: ui.control.input, minHeight: ui.control.input },
  counter: { ...ui.type.secondary, color: theme.colors.textSecondary, fontVariant: ['tabular-nums'] },
}));
