/** An idle page, from which a driver outside can start to time the opening of conversations. */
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
