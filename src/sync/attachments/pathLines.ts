/**
 * How a message's text names its attachments: their paths on the machine, one a line, then an empty line,
 * then what the user wrote.
 */
import { type ComposerAttachment, effectiveAttachmentPath } from './composerAttachments';
import { basename, UPLOAD_TAG } from './fileNames';

/** A root and at least two names below it: neither the command "/stop" nor a pasted "// comment" is a path. */
const ABSOLUTE_PATH_LINE = /^(?:\/(?!\/)|[a-z]:[\\/]).*[\\/][^\\/]+$/is;

const PLAIN_PATH = /^[\w./\\:~@+-]+$/;
const FILE_EXTENSION = /\.[a-z0-9]{1,8}$/i;
/** Matches texts such as "run.log is full of errors in main.ts". */
const FILE_AMID_WORDS = /\.[a-z]{2,4}[^\w.-]/i;

export function isAbsolutePathLine(line: string): boolean {
  return ABSOLUTE_PATH_LINE.test(line);
}

/** Only an uploaded file has such a name. */
export function isUploadPath(line: string): boolean {
  return isAbsolutePathLine(line) && UPLOAD_TAG.test(basename(line));
}

export function buildAttachmentPathLines(attachments: readonly ComposerAttachment[]): string {
  return attachments
    .map(effectiveAttachmentPath)
    .filter((path) => path)
    .join('\n');
}

export function buildAttachmentPrefixedText(paths: readonly string[], text: string): string {
  const lines = paths.filter((path) => path !== '').join('\n');
  return lines && text ? `${lines}\n\n${text}` : lines || text;
}

/** Pass `isPath` where the message's attachments are known; otherwise a line is judged by its form alone. */
export function parseAttachmentPathPrefix(
  text: string,
  isPath: (line: string) => boolean = readsAsPath,
): { paths: string[]; rest: string } {
  const headEnd = text.indexOf('\n\n');
  const isWholeText = headEnd === -1;
  const lines = (isWholeText ? text.trimEnd() : text.slice(0, headEnd))
    .split('\n')
    .map((line) => line.trim());
  if (!lines.every(isPath)) return { paths: [], rest: text };
  return { paths: lines, rest: isWholeText ? '' : text.slice(headEnd + 2) };
}

/**
 * People begin sentences with a path too, also in scripts without spaces, and they name folders and routes. In doubt
 * the line stays text: a chip shows only what follows the last slash.
 */
export function readsAsPath(line: string): boolean {
  if (!isAbsolutePathLine(line)) return false;
  if (PLAIN_PATH.test(line)) return FILE_EXTENSION.test(line) || isUploadPath(line);
  // An uploaded file may be called anything.
  return isUploadPath(line) && FILE_EXTENSION.test(line) && !FILE_AMID_WORDS.test(basename(line));
}
