import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Picture } from '@/components/media/Picture';

/** A small square preview of an image. If the image can't be rendered, the square stays empty. */
export function ComposerThumbnail({
  uri,
  size,
  style,
}: {
  uri: string;
  size: number;
  style?: StyleProp<ViewStyle>;
}) {
  return (
    <View style={[styles.frame, { width: size, height: size }, style]}>
      <Picture uri={uri} fit="cover" onError={() => {}} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: { overflow: 'hidden', borderRadius: 8, backgroundColor: theme.colors.chat.panel },
}));
