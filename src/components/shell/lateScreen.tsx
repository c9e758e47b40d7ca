import type { ComponentType } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import { useKeyedLoad } from '@/loading/useKeyedLoad';

/**
 * Replaces a screen whose bundle failed to load, for example without a network. The router itself would cover
 * the whole window with an error and never try again.
 */
export function lateScreen(load: () => Promise<{ default: ComponentType }>): ComponentType {
  return function LateScreen() {
    const { data, error, reload } = useKeyedLoad('code', load);
    if (data) return <data.default />;
    return (
      <View style={styles.page}>
        {error ? <LoadErrorState error={error} onRetry={reload} /> : <ScreenWaiting />}
      </View>
    );
  };
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
