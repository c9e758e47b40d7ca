import type { ComponentType } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import { reloadPage } from '@/components/updates/newerVersion';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { isPageOutdated } from '@/platform/pageVersion';
import { t } from '@/text';

/** The screen's bundle is gone from the server, together with the rest of this version. */
class OutdatedPage extends Error {}

/**
 * Replaces a screen whose bundle failed to load, for example without a network. The router itself would cover
 * the whole window with an error and never try again.
 */
export function lateScreen(load: () => Promise<{ default: ComponentType }>): ComponentType {
  const loadOrExplain = async () => {
    try {
      return await load();
    } catch (error) {
      throw (await isPageOutdated()) ? new OutdatedPage() : error;
    }
  };
  return function LateScreen() {
    const { data, error, reload } = useKeyedLoad('code', loadOrExplain);
    if (data) return <data.default />;
    const isOutdated = error instanceof OutdatedPage;
    return (
      <View style={styles.page}>
        {error ? (
          <LoadErrorState
            error={error}
            humanMessage={isOutdated ? t('updateBanner.updateAvailable') : undefined}
            onRetry={isOutdated ? reloadPage : reload}
          />
        ) : (
          <ScreenWaiting />
        )}
      </View>
    );
  };
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
