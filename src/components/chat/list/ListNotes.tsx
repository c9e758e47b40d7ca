/**
 * The small lines that the chat list puts between messages. All have the same height, so that one can replace another.
 */

import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

/**
 * Without text and spinner the row still takes up its minimum height. `!!text` keeps an empty
 * string from being rendered directly in a View, which React Native doesn't allow.
 */
export function ListNote({ text, loading = false }: { text?: string; loading?: boolean }) {
  return (
    <View style={styles.row}>
      {loading && <ActivityIndicator size="small" />}
      {!!text && <Text style={styles.caption}>{text}</Text>}
    </View>
  );
}

/**
 * The pressable area is a pill within the row, so a press beside it does nothing.
 */
export function ListLink({ text, onPress, testID }: { text: string; onPress: () => void; testID?: string }) {
  return (
    <View style={styles.row}>
      <PlainPressable testID={testID} onPress={onPress} style={styles.link}>
        <Text style={styles.caption}>{text}</Text>
      </PlainPressable>
    </View>
  );
}

/**
 * Both rules grow equally and so keep the caption in the middle. The caption may shrink, so a long
 * text wraps instead of pushing the rules out of the row.
 */
export function ListDivider({ text }: { text: string }) {
  return (
    <View style={styles.row}>
      <View style={styles.rule} />
      <Text style={styles.caption}>{text}</Text>
      <View style={styles.rule} />
    </View>
  );
}

/**
 * The row's height is a minimum, so that a caption of several lines makes it grow rather than
 * being clipped.
 */
const styles = StyleSheet.create((theme) => ({
  row: {
    ...chatColumn,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    minHeight: ui.control.input,
    marginBottom: ui.space[2],
    paddingHorizontal: ui.space[4],
  },
  caption: { ...ui.type.caption, flexShrink: 1, textAlign: 'center', color: theme.colors.textSecondary },
  link: {
    justifyContent: 'center',
    minHeight: ui.control.default,
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.pill,
    _web: { _hover: { backgroundColor: theme.colors.surfacePressed } },
  },
  rule: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.divider },
}));
