/** What a file is, by its name alone. */

export type PreviewKind = 'image' | 'video' | 'audio' | 'pdf' | 'web' | 'office' | 'text' | 'binary';

const KINDS: readonly (readonly [PreviewKind, string])[] = [
  ['image', 'png jpg jpeg webp gif svg bmp ico avif heic heif'],
  ['video', 'mp4 mov webm m4v mkv avi'],
  ['audio', 'mp3 wav ogg m4a flac aac'],
  ['pdf', 'pdf'],
  ['web', 'html htm'],
  ['office', 'docx xlsx xls pptx'],
  ['text', 'md markdown mdown txt text csv tsv log json xml yaml yml toml ini conf'],
  ['text', 'ts tsx js jsx mjs cjs rs py go java kt swift c cc cpp cxx h hpp cs rb php sh bash zsh sql'],
  ['text', 'css scss less'],
];

const KIND_BY_EXTENSION = new Map(
  KINDS.flatMap(([kind, extensions]) => extensions.split(' ').map((extension) => [extension, kind] as const)),
);

/**
 * Matches the extension at the end of a file name in an address, where a "?" or "#" follows. Without an extension
 * before it, such a character belongs to the name, as in "C#" and "Report #3.pdf". An extension contains no space,
 * unlike the text after the dot in "v1.2 Report #3.pdf".
 */
const END_OF_NAME = /\.[^\\/.?#\s]*(?=[?#])/;

/** In lower case, of a path or an address. A name without a dot is its own: "Makefile" gives "makefile". */
export function fileExtension(path: string): string {
  const end = END_OF_NAME.exec(path);
  const name = end ? path.slice(0, end.index + end[0].length) : path;
  return (name.split(/[\\/.]/).at(-1) ?? '').toLowerCase();
}

/**
 * The largest file that is read only to see whether it holds text, since its name doesn't show it: "Makefile",
 * "yarn.lock".
 */
export const UNKNOWN_KIND_MAX_BYTES = 1_048_576;

/** How a preview can show the file, judged by its name. "binary" also stands for unknown kinds. */
export function previewKindForPath(path: string): PreviewKind {
  return KIND_BY_EXTENSION.get(fileExtension(path)) ?? 'binary';
}

export function isPreviewSupported(path: string): boolean {
  return previewKindForPath(path) !== 'binary';
}
