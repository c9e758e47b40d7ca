import type { ReactElement } from 'react';
import { Platform, RefreshControl, type RefreshControlProps } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { useAction } from './useAction';

/**
 * The `refreshControl` of a scroll view or list. Its spinner turns for a pull alone, never for a poll or a first load,
 * and a refresh that rejects is shown. Browsers have no such gesture and get none.
 */
export function usePullToRefresh(
  refresh: () => Promise<unknown>,
): ReactElement<RefreshControlProps> | undefined {
  const { colors } = useUnistyles().theme;
  const { run, busy } = useAction();
  if (Platform.OS === 'web') return undefined;
  return (
    <RefreshControl
      refreshing={busy}
      onRefresh={() => void run(refresh)}
      tintColor={colors.textSecondary}
      colors={[colors.text]}
      progressBackgroundColor={colors.surface}
    />
  );
}
