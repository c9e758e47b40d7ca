import { getImageDownloadUrl } from '@/components/media/fileDownloadUrls';
import { resolveAttachmentUri, resolveImagePathUri } from '@/components/media/imageSources';
import { fetchRelayFileToBase64, RELAY_OFFICE_MAX_BYTES } from '@/files/stream/relayFile';
import type { SentImage } from '@/sync/outbox/userRecord';
import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';

const DATA_URI_HEAD = /^data:([^;,]+);base64,/;

/**
 * Reads an image of a message in full, from wherever it is stored, in the form in which images are sent. Rejects if it
 * can't be read.
 */
export async function readSentImage(image: DisplayImage, sessionId: string): Promise<SentImage> {
  const { media_type = 'image/png', data } = image;
  if (data) return { media_type, data };
  const uri = await fullUriOf(image, sessionId);
  const [head, uriType] = DATA_URI_HEAD.exec(uri) ?? [];
  if (head && uriType) return { media_type: uriType, data: uri.slice(head.length) };
  const read = await fetchRelayFileToBase64({ url: uri, maxBytes: RELAY_OFFICE_MAX_BYTES });
  if (!read.ok) throw read.failure;
  return { media_type, data: read.base64 };
}

async function fullUriOf(image: DisplayImage, sessionId: string): Promise<string> {
  const { object_id, message_id, url, file_path, file_id } = image;
  if (object_id && message_id) return resolveAttachmentUri(object_id, message_id, sessionId, 'full');
  if (url) return url;
  if (file_path) return resolveImagePathUri(file_path, sessionId);
  if (file_id) return getImageDownloadUrl(file_id);
  throw new Error(t('i18nFinal.imageAttachmentFailed'));
}
