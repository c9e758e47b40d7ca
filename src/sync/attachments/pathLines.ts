/**
 * How a message's text names its attachments: their paths on the machine, one a line, then an empty line,
 * then what the user wrote.
 */
import { type ComposerAttachment, effectiveAttachmentPath } from './composerAttachments';

/** A root and at least two names below it: neither the command "/stop" nor a pasted "// comment" is a path. */
const ABSOLUTE_PATH_LINE = /^(?:\/(?!\/)|[a-z]:[\\/]).*[\\/][^\\/]+$/is;

export function isAbsolutePathLine(line: string): boolean {
  return ABSOLUTE_PATH_LINE.test(line);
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

export function parseAttachmentPathPrefix(text: string): { paths: string[]; rest: string } {
  const paths: string[] = [];
  let rest = text;
  while (rest !== '') {
    const lineEnd = rest.indexOf('\n');
    const line = (lineEnd === -1 ? rest : rest.slice(0, lineEnd)).trim();
    if (!isAbsolutePathLine(line)) break;
    paths.push(line);
    rest = lineEnd === -1 ? '' : rest.slice(lineEnd + 1);
  }
  return { paths, rest: paths.length > 0 ? rest.replace(/^\n/, '') : text };
}
