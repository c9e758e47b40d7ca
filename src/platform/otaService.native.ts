import * as Updates from 'expo-updates';
import type { OtaService } from './otaService';

export type { OtaService };

export const otaService: OtaService = {
  // In development the bundle comes from the bundler.
  enabled: Updates.isEnabled && !__DEV__,
  runningId: Updates.isEmbeddedLaunch ? null : Updates.updateId,
  check: async () => {
    const { isAvailable, manifest } = await Updates.checkForUpdateAsync();
    return { isAvailable, manifest };
  },
  download: async () => {
    const { isNew, manifest } = await Updates.fetchUpdateAsync();
    return { isStaged: isNew, manifest };
  },
  restart: () => Updates.reloadAsync(),
  setRequestParam: (name, value) => Updates.setExtraParamAsync(name, value),
};
