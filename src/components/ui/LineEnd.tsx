import { Platform } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text, type TextProps } from './Text';

/** A text on one line that is cut off at its start if it is too long. */
export function LineEnd({ children, style }: { children: string; style?: TextProps['style'] }) {
  return (
    <Text numberOfLines={1} ellipsizeMode="head" style={[styles.line, style]}>
      {Platform.OS === 'web' ? <bdi>{children}</bdi> : children}
    </Text>
  );
}

const styles = StyleSheet.create({
  // Browsers cut a text only at the end of its line. Right-to-left direction puts that end at the left, and
  // the words keep their own direction.
  line: { _web: { direction: 'rtl', textAlign: 'left' } },
});
