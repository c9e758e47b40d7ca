/** A persona's replies as a person wants to read them: without the paths and notes that are meant for agents. */
import { t } from '@/text';
import { type Fence, isClosingFence, openingFence } from '@/utils/markdownFences';
import { MARKDOWN_LINK } from './threadTitle';

const PREVIEW_LINES = 3;

const NOT_IN_PATH = '\\s"\'`<>|;*()[\\]{}，。；、！？：（）“”‘’「」';
const PATH_CHAR = `[^${NOT_IN_PATH}]`;
const PATH_START = '(?<=^|[\\s`"\'「（(：:，,=])';
/**
 * When no path matches at the start of a word, none matches further on in it. The patterns then consume the rest of
 * the word without their group: trying each start in turn would take quadratic time on a long run of data.
 */
const WORD_REST = `${PATH_CHAR}*`;
const FILE_PATH = new RegExp(
  `${PATH_START}(?:~/|/(?!/))(?:(${WORD_REST}\\.[A-Za-z0-9]{1,6})(?![\\w/.-])|${WORD_REST})`,
  'g',
);
const FOLDER_PATH = new RegExp(
  `${PATH_START}(?:~|/(?!/))(?:${WORD_REST}/([^${NOT_IN_PATH}/]+)/?(?!${PATH_CHAR})|${WORD_REST})`,
  'g',
);

const ABSOLUTE_PATH_NOTE = /[(（]\s*(?:绝对路径|完整路径|absolute path)\s*[)）]/gi;
const REFUSED_TOOL_NOTE =
  /(?:[(（]\s*)?`?(?:Permission denied:\s*)?host (?:denied tool|never answered permission_request[^)）`\n]*)`?(?:\s*[)）])?/gi;

/** A line that only says where a file is. */
const PATH_LABEL_LINE =
  /^\s*(?:[-*+]\s+)?(?:\*\*)?(?:文件)?(?:绝对|完整|保存|存放|输出)?(?:路径|位置)(?:\*\*)?\s*[：:]\s*(?:\*\*)?(.*)$/s;
const BARE_FILE_NAME = /^`?([^\s`/\\：:，,。；;（）()]+\.[A-Za-z0-9]{1,6})/;

const LINE_MARKER = /^\s{0,3}(?:#{1,6}\s+|> ?|[-*+]\s+|\d+\.\s+)/;
const RULE_LINE = /^[-*_]{3,}$|^\|?\s*:?--/;

/** Prose at the even places and fenced code at the odd ones. Joined, they give the text again. */
export function splitMarkdownFences(text: string): string[] {
  const pieces: string[] = [];
  let piece = '';
  const endPiece = () => {
    pieces.push(piece);
    piece = '';
  };
  let fence: Fence | null = null;
  for (const line of text.match(/[^\n]*\n|[^\n]+/g) ?? []) {
    const open: Fence | null = fence;
    fence ??= openingFence(line);
    if (fence && !open) endPiece();
    piece += line;
    if (!open || !isClosingFence(line, open)) continue;
    endPiece();
    fence = null;
  }
  endPiece();
  return pieces.length % 2 === 1 ? pieces : [...pieces, ''];
}

export function wobbaUserFacingText(text: string): string {
  return mapProse(text, (prose) =>
    prose
      .replace(FILE_PATH, (word, file?: string) => (file ? lastSegment(word) : word))
      .replace(FOLDER_PATH, (word, folder?: string) => folder ?? word)
      .replace(ABSOLUTE_PATH_NOTE, '')
      .replace(REFUSED_TOOL_NOTE, () => t('i18nWobba.notApproved')),
  );
}

/** The result is still markdown: without its marks, code such as `__init__` would be read as emphasis. */
export function wobbaReplyMarkdown(text: string): string {
  return mapProse(wobbaUserFacingText(text), (prose) =>
    prose
      .split('\n')
      .filter((line) => !PATH_LABEL_LINE.test(line))
      .join('\n')
      .replace(/\n{3,}/g, '\n\n'),
  ).trim();
}

export function wobbaPlainText(text: string): string {
  return mapProse(wobbaReplyMarkdown(text), (prose) =>
    prose
      .split('\n')
      .map((line) => line.replace(/^(\s{0,3})>\s?/, '$1').replace(/(?<!`)`+([^`]+)`+/g, '$1'))
      .join('\n')
      .replace(/\n{3,}/g, '\n\n'),
  ).trim();
}

export function localFilePathsInText(text: string): string[] {
  return [...new Set([...text.matchAll(FILE_PATH)].flatMap(([word, file]) => (file ? word : [])))];
}

/** The files that a reply speaks of, one for each name. A bare name stands for the known path that ends in it. */
export function wobbaFileRefs(text: string, knownPaths: readonly string[] = []): string[] {
  const mentioned = knownPaths.filter((path) => {
    const name = lastSegment(path);
    return name.includes('.') && text.includes(name);
  });
  const byName = new Map<string, string>();
  for (const file of [...localFilePathsInText(text), ...labelledFiles(text), ...mentioned]) {
    const name = lastSegment(file);
    if (byName.has(name)) continue;
    byName.set(name, file === name ? (knownPaths.find((path) => lastSegment(path) === name) ?? file) : file);
  }
  return [...byName.values()];
}

export function reportPreview(text: string, lineCount = PREVIEW_LINES): string {
  return wobbaPlainText(text)
    .split('\n')
    .map((line) =>
      line
        .replace(LINE_MARKER, '')
        .replace(/\*\*|__|`+/g, '')
        .replace(MARKDOWN_LINK, '$1')
        .trim(),
    )
    .filter((line) => line && !RULE_LINE.test(line))
    .slice(0, lineCount)
    .join('\n');
}

function labelledFiles(text: string): string[] {
  return text.split('\n').flatMap((line) => {
    const value = PATH_LABEL_LINE.exec(line)?.[1]?.trim() ?? '';
    return localFilePathsInText(value)[0] ?? BARE_FILE_NAME.exec(value)?.[1] ?? [];
  });
}

function mapProse(text: string, change: (prose: string) => string): string {
  return splitMarkdownFences(text)
    .map((piece, index) => (index % 2 === 0 ? change(piece) : piece))
    .join('');
}

function lastSegment(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1);
}
