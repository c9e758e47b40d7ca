import { encodePathParam } from '@/components/fileCards/filePathParam';
import { sessionFileHref } from '@/components/fileCards/previewRoutes';
import { besideFile } from '@/files/stream/localFilePath';
import { storage } from '@/sync/store/storage';
import { openExternalUrl } from '@/utils/openExternalUrl';

export type DocumentLink = {
  /** The path of the document that holds the link. */
  path: string;
  /** Where the document came from, if it lies on the web. */
  baseUrl?: string;
  /** The conversation on whose machine the document lies. */
  sessionId?: string;
  pushRoute?: (href: string) => void;
};

const WEB_ADDRESS = /^https?:\/\//i;

/** Follows a link of a previewed document: to the web outside the app, to a neighbouring file in the preview. */
export async function openDocumentLink(
  href: string,
  { path, baseUrl, sessionId, pushRoute }: DocumentLink,
): Promise<void> {
  if (WEB_ADDRESS.test(href)) return openExternalUrl(href);
  // A single letter before the colon is a drive.
  if (/^([a-z][a-z\d+.-]+:|\/\/|#)/i.test(href)) return;
  if (baseUrl) {
    const address = new URL(href, baseUrl).href;
    if (WEB_ADDRESS.test(address)) await openExternalUrl(address);
    return;
  }
  if (!sessionId || !pushRoute) return;
  const target = decoded(href.replace(/[?#].*$/s, ''));
  const isWindows = storage.getState().sessions.get(sessionId)?.metadata?.os === 'win32';
  pushRoute(sessionFileHref(sessionId, encodePathParam(besideFile(path, target, { isWindows }))));
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
