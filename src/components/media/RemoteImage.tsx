import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Picture } from './Picture';

const FITS = { cover: 'cover', contain: 'contain', stretch: 'fill', center: 'none' } as const;

export type RemoteImageProps = {
  uri: string;
  /** Determines the size of the image. */
  style?: StyleProp<ViewStyle>;
  resizeMode?: keyof typeof FITS;
  expiredText?: string;
};

/** An image that shows a text when it can't be loaded. */
export function RemoteImage({ uri, style, resizeMode = 'cover', expiredText }: RemoteImageProps) {
  const { theme } = useUnistyles();
  const [failedUri, setFailedUri] = useState<string | null>(null);
  // The image may be available by the time it is shown again.
  if (failedUri !== null && failedUri !== uri) setFailedUri(null);
  if (failedUri === uri) {
    return (
      <View style={[style, styles.expired]}>
        <Icon name="image-outline" size={28} color={theme.colors.textSecondary} />
        <Text style={styles.words}>{expiredText ?? t('images.expired')}</Text>
      </View>
    );
  }
  return (
    <View style={[styles.frame, style]}>
      <Picture uri={uri} fit={FITS[resizeMode]} onError={() => setFailedUri(uri)} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // Clips the picture to the rounded corners.
  frame: { overflow: 'hidden' },
  expired: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[1],
    backgroundColor: theme.colors.surface,
  },
  words: { ...ui.type.caption, textAlign: 'center', color: theme.colors.textSecondary },
}));
