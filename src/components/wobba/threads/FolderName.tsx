import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';

/** A folder's path on one line. If it is too long, the last part stays visible, since that distinguishes folders. */
export function FolderName({ path, style }: { path: string; style: StyleProp<TextStyle> }) {
  const nameAt = Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\'));
  const isNested = nameAt > 1;
  return (
    <View style={styles.row}>
      {isNested && (
        <Text numberOfLines={1} style={[style, styles.parent]}>
          {path.slice(0, nameAt)}
        </Text>
      )}
      <Text numberOfLines={1} style={[style, styles.name]}>
        {isNested ? path.slice(nameAt) : path}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, minWidth: 0, flexDirection: 'row', marginLeft: 2 },
  // Shrinks until only its first character and the ellipsis are left.
  parent: { flexShrink: 1e6, minWidth: 22 },
  name: { flexShrink: 1, minWidth: 0 },
});
