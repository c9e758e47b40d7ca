/**
 * Opens the links of an agent's interface. An address that isn't written in it as it stands may pass on what the user has
 * typed there, or what their machine has answered. It is therefore shown first.
 */
import { Modal } from '@/modal';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { holdsPrivateData } from './typedData';

type Open = (url: string) => void;

/** For a surface. Without private data, it has nothing to pass on. */
export function linkOpener(store: A2uiSurfaceStore, surfaceId: string, open: Open) {
  return async (url: string): Promise<void> => {
    const components = [...(store.getSurface(surfaceId)?.components.values() ?? [])];
    if (holdsPrivateData(store, surfaceId)) await openShown(components, url, open);
    else open(url);
  };
}

/** A page may ask for a hundred addresses at once. */
let isAsking = false;

/** For an interface whose content is `written`, and which may know something private. */
export async function openShown(written: unknown, url: string, open: Open): Promise<void> {
  if (isWrittenIn(written, url)) return open(url);
  if (isAsking) return;
  isAsking = true;
  const options = { confirmText: t('i18nWobba.open') };
  const isWanted = await Modal.confirm(t('inlineUi.openAddress'), revealHidden(url), options).finally(() => {
    isAsking = false;
  });
  if (isWanted) open(url);
}

/** A part of an address doesn't count: its length could be a message. */
function isWrittenIn(value: unknown, url: string): boolean {
  if (typeof value === 'string') {
    const [, ...rests] = value.split(url);
    return rests.some((rest) => /^(?:$|[\s"'`<>()[\]\\])/.test(rest));
  }
  return (
    typeof value === 'object' && value !== null && Object.values(value).some((part) => isWrittenIn(part, url))
  );
}
