import type { ReactElement } from 'react';
import { Platform, RefreshControl, type RefreshControlProps } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { t } from '@/text';
import { useAction } from './useAction';

export type PullToRefresh = {
  /** For the scroll view or list. Its spinner turns for a pull alone, never for a poll or a first load. */
  refreshControl: ReactElement<RefreshControlProps> | undefined;
  /** For the head of the page. Browsers have no such gesture, and get this instead. */
  refreshButton: ReactElement | undefined;
};

/** Lets the user reload a page. Shows the error if the refresh rejects. */
export function usePullToRefresh(refresh: () => Promise<unknown>): PullToRefresh {
  const { colors } = useUnistyles().theme;
  const { run, busy } = useAction();
  const start = () => void run(refresh);
  if (Platform.OS === 'web') {
    return {
      refreshControl: undefined,
      refreshButton: (
        <IconButton
          icon="refresh"
          label={t('i18nSettings.refresh')}
          color={colors.textSecondary}
          disabled={busy}
          onPress={start}
          testID="page-refresh"
        />
      ),
    };
  }
  return {
    refreshControl: (
      <RefreshControl
        refreshing={busy}
        onRefresh={start}
        tintColor={colors.textSecondary}
        colors={[colors.text]}
        progressBackgroundColor={colors.surface}
      />
    ),
    refreshButton: undefined,
  };
}
