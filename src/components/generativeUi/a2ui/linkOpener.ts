/**
 * Opens the links of a surface. Once its data contains answers of the user's machine, or something from a hidden field,
 * an address that isn't written in the surface as it stands is shown first: it may pass them on.
 */
import { Modal } from '@/modal';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { holdsAnswers, typedSecrets } from './typedData';

export function linkOpener(store: A2uiSurfaceStore, surfaceId: string, open: (url: string) => void) {
  return async (url: string): Promise<void> => {
    const isPrivate = holdsAnswers(store, surfaceId) || typedSecrets(store, surfaceId).size > 0;
    const components = [...(store.getSurface(surfaceId)?.components.values() ?? [])];
    if (isPrivate && !isWrittenIn(components, url)) {
      const options = { confirmText: t('i18nWobba.open') };
      if (!(await Modal.confirm(t('inlineUi.openAddress'), revealHidden(url), options))) return;
    }
    open(url);
  };
}

function isWrittenIn(value: unknown, url: string): boolean {
  if (typeof value === 'string') return value.includes(url);
  return (
    typeof value === 'object' && value !== null && Object.values(value).some((part) => isWrittenIn(part, url))
  );
}
