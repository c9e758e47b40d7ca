/** An idle page from which an external script can measure how long conversations take to open. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';

export function ThreadOpenBench() {
  return (
    <View style={styles.page} testID="thread-open-bench-idle">
      <Text style={styles.text}>bench ready</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: theme.colors.surface },
  text: { color: theme.colors.textSecondary },
}));
