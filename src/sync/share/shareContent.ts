/** What a share holds: links, a note, images and other files; and the prompt that suits them. */
import { mimeForName } from '../attachments/fileNames';
import { parseUrl } from '../server/endpointPolicy';
import type { ShareDraft, ShareFile } from './shareDraft';

/** What the app asks where the user wrote nothing. */
export const SHARE_DEFAULT_PROMPTS = {
  link: '请阅读这个链接，总结要点。',
  image: '请看看这张图片，告诉我你看到了什么。',
  images: '请看看这些图片，告诉我你看到了什么。',
  file: '请阅读这个文件，总结要点。',
  files: '请阅读这些文件，总结要点。',
  mixed: '请查看分享内容。',
  text: '请查看分享内容。',
} as const;

export type ShareContent = { links: string[]; note: string; images: ShareFile[]; files: ShareFile[] };

/**
 * Stops at Chinese punctuation, but takes in ASCII marks such as a closing bracket, which
 * `withoutClosing` cuts off afterwards.
 */
const LINK = /https?:\/\/[^\s<>"'`，。！？；、）】》]+/gi;
/** They close the sentence or the bracket around a link, and don't belong to it. */
const AFTER_LINK = `).,;:!?]}'"`;

/**
 * Gives each link once, in the order of first appearance, and leaves out what `parseUrl` rejects.
 */
export function extractLinks(text: string): string[] {
  const links = (text.match(LINK) ?? []).map(withoutClosing);
  return [...new Set(links)].filter((link) => parseUrl(link) !== null);
}

function withoutClosing(link: string): string {
  let end = link.length;
  // Needs a match of `LINK`: the slashes after the scheme end the loop. On a text of closing marks
  // alone it would not end, because `includes('')` is true.
  while (AFTER_LINK.includes(link.charAt(end - 1))) end--;
  return link.slice(0, end);
}

export function describeShare({ text, files }: Pick<ShareDraft, 'text' | 'files'>): ShareContent {
  const links = extractLinks(text);
  return { links, note: withoutLinks(text, links), ...sortFiles(files) };
}

export function sortFiles(files: readonly ShareFile[]): Pick<ShareContent, 'images' | 'files'> {
  return {
    images: files.filter((file) => shareFileKind(file) === 'image'),
    files: files.filter((file) => shareFileKind(file) === 'file'),
  };
}

function withoutLinks(text: string, links: readonly string[]): string {
  const known = new Set(links);
  // Blanks at line ends go before the newlines are collapsed, so that a line emptied by a removed
  // link counts as empty.
  return text
    .replace(LINK, (found) => {
      const link = withoutClosing(found);
      return known.has(link) ? found.slice(link.length) : found;
    })
    .replace(/(?<![ \t])[ \t]+\n/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/**
 * Either the given mime or the name is enough to make it an image, so 'b.png' with an empty mime
 * is one.
 */
export function shareFileKind({ name, mime }: Pick<ShareFile, 'name' | 'mime'>): 'image' | 'file' {
  return [mime, mimeForName(name)].some((type) => type.startsWith('image/')) ? 'image' : 'file';
}

/** Every platform draws these. */
export function canPreviewImage({ mime }: Pick<ShareFile, 'mime'>): boolean {
  return /^image\/(?:png|jpeg|webp|gif|heic|heif|bmp)$/.test(mime);
}

const UNKNOWN_MIME = 'application/octet-stream';

/**
 * The type known from the name wins over the given one, which counts only if the name says nothing
 * and it has the form 'type/subtype'.
 */
export function normalizeShareMime(name: string, mime: string): string {
  const byName = mimeForName(name);
  if (byName !== UNKNOWN_MIME) return byName;
  return /^[\w!#$&^.+-]+\/[\w!#$&^.+-]+$/.test(mime) ? mime : UNKNOWN_MIME;
}

export function defaultSharePrompt({
  links = [],
  images,
  files,
}: Pick<ShareContent, 'images' | 'files'> & { links?: readonly string[] }): string {
  // Counts the kinds present, not the items: two images alone get the plural image prompt, while
  // one link and one file get the mixed one.
  const kinds = [links, images, files].filter(({ length }) => length > 0).length;
  if (kinds === 0) return SHARE_DEFAULT_PROMPTS.text;
  if (kinds > 1) return SHARE_DEFAULT_PROMPTS.mixed;
  if (links.length > 0) return SHARE_DEFAULT_PROMPTS.link;
  if (images.length > 0) return SHARE_DEFAULT_PROMPTS[images.length === 1 ? 'image' : 'images'];
  return SHARE_DEFAULT_PROMPTS[files.length === 1 ? 'file' : 'files'];
}
