import { purgeMobileProjections } from './displayProjections';
import { clearSessionListCache } from './sessionListCache';

/** Makes room for what can't be fetched again: these caches are what fills a browser's storage. */
export function clearLargeCaches(): void {
  clearSessionListCache();
  purgeMobileProjections();
}
