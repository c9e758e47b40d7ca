/**
 * Opens the links of an agent's interface. An address that isn't written in it as it stands may pass on what the user has
 * typed there, or what their machine has answered. It is therefore shown first.
 */
import { Modal } from '@/modal';
import { parseUrl } from '@/sync/server/endpointPolicy';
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
    const options = { confirmText: t('i18nWobba.open'), isUnasked: true };
    const isWanted = await Modal.confirm(t('inlineUi.openAddress'), revealHidden(url), options).finally(
      () => {
        isAsking = false;
      },
    );
    if (isWanted) open(url);
  };
}

/** With more addresses of one site to choose from, the choice itself could tell what the user has typed. */
const MAX_CHOICES = 10;

function isWrittenIn(written: unknown, url: string): boolean {
  const addresses = new Set(textsIn(written).flatMap((text) => text.match(ADDRESS) ?? []));
  // Browsers add the last slash when a script reads the address of a link.
  if (!addresses.has(url) && !addresses.has(url.replace(/^(\w+:\/\/[^/]+)\/$/, '$1'))) return false;
  const site = siteOf(url);
  return [...addresses].filter((address) => siteOf(address) === site).length <= MAX_CHOICES;
}

/** Whole addresses only: the length of a part could be a message. */
const ADDRESS = /https?:\/\/[^\s"'`<>()[\]\\]+/gi;

/** Whoever owns a domain also gets the requests to all names below it. */
const siteOf = (address: string) => parseUrl(address)?.hostname.split('.').slice(-2).join('.');

/** In HTML, "&" is written as "&amp;". */
function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value.replace(/&amp;/g, '&')];
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(textsIn) : [];
}
