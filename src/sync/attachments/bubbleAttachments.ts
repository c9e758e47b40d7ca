/** The attachment chips of a message's bubble, from whichever form the message has at the moment. */
import type { BubbleAttachment } from '../transcript/records/messageMeta';
import { type ComposerAttachment, effectiveAttachmentPath } from './composerAttachments';
import type { ComposerImage } from './composerImage';
import { isImageName, shownFileName } from './fileNames';
import { parseAttachmentPathPrefix } from './pathLines';
import { readPersistedAttachments } from './persistedAttachment';

const URL_SOURCE = /^(?:data|https?):/i;

const kindOf = (name: string): BubbleAttachment['kind'] => (isImageName(name) ? 'image' : 'file');

/** For a message that is about to be sent. Images that travel inside the message need no chip. */
export function bubbleAttachmentsFromComposer(
  attachments: readonly ComposerAttachment[],
  images: readonly Partial<Pick<ComposerImage, 'id' | 'uri'>>[] = [],
): BubbleAttachment[] {
  const isInline = ({ kind, id, thumbUri }: ComposerAttachment) =>
    kind === 'image' &&
    images.some((image) => (id && image.id === id) || (thumbUri && image.uri === thumbUri));
  return attachments
    .filter((attachment) => attachment.transfer.state !== 'failed' && !isInline(attachment))
    .map((attachment) =>
      chip({
        name: attachment.name,
        kind: attachment.kind,
        path: effectiveAttachmentPath(attachment),
        mime: attachment.mime,
        size: attachment.size,
      }),
    );
}

/** For a stored row. Images that the machine keeps as objects are shown as pictures instead. */
export function bubbleAttachmentsFromPersisted(stored: unknown): BubbleAttachment[] {
  return readPersistedAttachments(stored).flatMap(
    ({ kind, object_id, source: path, name: givenName, mime_type: mime, byte_size: size }) => {
      if ((kind === 'image' && object_id) || !path || URL_SOURCE.test(path)) return [];
      const name = givenName || shownFileName(path);
      return chip({ name, kind: kindOf(name), path, mime, size });
    },
  );
}

/** For a row that only names its attachments in its text. */
export function legacyBubbleAttachmentsFromText(
  text: string,
): { attachments: BubbleAttachment[]; displayText: string } | null {
  const { paths, rest } = parseAttachmentPathPrefix(text);
  if (paths.length === 0) return null;
  const attachments = paths.map((path) => {
    const name = shownFileName(path);
    return chip({ name, kind: kindOf(name), path });
  });
  return { attachments, displayText: rest };
}

/** Only what is known has a key. */
function chip({ name, kind, path, mime, size }: BubbleAttachment): BubbleAttachment {
  return { name, kind, ...(path && { path }), ...(mime && { mime }), ...(size && { size }) };
}
