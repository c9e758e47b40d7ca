/** What a square of an image row can show: the image, or why it is not there. */
import { Pressable, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { RemoteImage } from '@/components/media/RemoteImage';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { useCardLongPress } from '../selection/useBubbleSelection';

export const CHAT_IMAGE_CELL = 120;

export function ImageCell({ uri, onPress }: { uri: string; onPress: () => void }) {
  const onLongPress = useCardLongPress();
  return (
    <Pressable
      testID="chat-image"
      role="button"
      aria-label={t('i18nWobba.image')}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
    >
      <RemoteImage uri={uri} style={styles.image} />
    </Pressable>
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
    <Pressable role="button" onPress={onPress} style={[styles.cell, styles.placeholder]}>
      {content}
    </Pressable>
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
    // The row clips what lies outside.
    outlineOffset: -2,
  },
  image: { flex: 1 },
  pressed: { opacity: 0.8 },
  placeholder: {
    alignItems: 'center',
    justifyContent: 'center',
    padding: ui.space[2],
    // An agent's bubble has the same colour.
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  words: { ...ui.type.caption, textAlign: 'center', color: theme.colors.textSecondary },
}));
