/**
 * Opens the links of an agent's interface. An address that isn't written in it as it stands may pass on what the user has
 * typed there, or what their machine has answered. It is therefore shown first.
 */
import { Modal } from '@/modal';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';

type LinkOpenerOptions = {
  open: (url: string) => void;
  /** The content of the interface, as its author wrote it. */
  written: () => unknown;
  /** Without anything private, an interface has nothing to pass on. */
  isPrivate?: () => boolean;
};

/** An interface may ask for a hundred addresses at once. */
let isAsking = false;

export function linkOpener({ open, written, isPrivate = () => true }: LinkOpenerOptions) {
  return async (url: string): Promise<void> => {
    if (!isPrivate() || isWrittenIn(written(), url)) return open(url);
    if (isAsking) return;
    isAsking = true;
    const options = { confirmText: t('i18nWobba.open') };
    const isWanted = await Modal.confirm(t('inlineUi.openAddress'), revealHidden(url), options).finally(
      () => {
        isAsking = false;
      },
    );
    if (isWanted) open(url);
  };
}

function isWrittenIn(value: unknown, url: string): boolean {
  if (typeof value === 'string') {
    // In HTML, "&" is written like this. Browsers add the last slash when a script reads the address of a link.
    const text = value.replace(/&amp;/g, '&');
    return isWordOf(text, url) || isWordOf(text, url.replace(/^(\w+:\/\/[^/]+)\/$/, '$1'));
  }
  return (
    typeof value === 'object' && value !== null && Object.values(value).some((part) => isWrittenIn(part, url))
  );
}

/** A part of an address doesn't count: its length could be a message. */
function isWordOf(text: string, url: string): boolean {
  const [, ...rests] = text.split(url);
  return rests.some((rest) => /^(?:$|[\s"'`<>()[\]\\])/.test(rest));
}
