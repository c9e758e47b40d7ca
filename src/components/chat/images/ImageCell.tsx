/** A square of an image row: the image, or the reason why it is missing. */

import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { RemoteImage } from '@/components/media/RemoteImage';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

export const CHAT_IMAGE_CELL = 120;

export function ImageCell({ name, uri, onPress }: { name: string; uri: string; onPress: () => void }) {
  const onLongPress = useCardLongPress();
  return (
    <PlainPressable
      testID="chat-image"
      aria-label={name}
      onPress={onPress}
      onLongPress={onLongPress}
      style={styles.cell}
    >
      <RemoteImage uri={uri} style={styles.image} />
    </PlainPressable>
  );
}

type ImagePlaceholderProps = { loading?: boolean; words?: string; onPress?: () => void };

export function ImagePlaceholder({ loading, words, onPress }: ImagePlaceholderProps) {
  const content = words ? (
    <Text style={styles.words}>{words}</Text>
  ) : (
    loading && <ActivityIndicator size="small" />
  );
  return onPress ? (
    <PlainPressable onPress={onPress} style={[styles.cell, styles.placeholder]}>
      {content}
    </PlainPressable>
  ) : (
    <View style={[styles.cell, styles.placeholder]}>{content}</View>
  );
}

const styles = StyleSheet.create((theme) => ({
  cell: {
    width: CHAT_IMAGE_CELL,
    height: CHAT_IMAGE_CELL,
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panelLow,
    // The row would clip an outline outside the cell.
    outlineOffset: -2,
  },
  image: { flex: 1 },
  placeholder: {
    alignItems: 'center',
    justifyContent: 'center',
    padding: ui.space[2],
  },
  words: { ...ui.type.caption, textAlign: 'center', color: theme.colors.textSecondary },
}));
