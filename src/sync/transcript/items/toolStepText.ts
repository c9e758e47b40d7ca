/** The short texts of which step titles are made. */
import { basename } from '../../attachments/fileNames';
import { parseUrl } from '../../server/endpointPolicy';

/** The width of a whole step title: 28 wide characters or 56 ASCII ones. */
export const TOOL_STEP_MAX = 28;

export function textWidth(text: string): number {
  let width = 0;
  for (const character of text) width += characterWidth(character);
  return width;
}

export function truncateStepText(text: string, budget: number): string {
  const line = onOneLine(text);
  let width = 0;
  let taken = '';
  for (const character of line) {
    width += characterWidth(character);
    if (width > budget) return `${taken.trimEnd()}…`;
    taken += character;
  }
  return line;
}

export function onOneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}

function characterWidth(character: string): number {
  return character < '\x80' ? 0.5 : 1;
}

/** The first sentence of a text that a person or an agent wrote, without markup and paths. */
export function cleanHumanStepTitle(value: unknown): string | null {
  for (const line of String(value ?? '').split('\n')) {
    const plain = withoutPaths(withoutMarkup(line));
    if (plain !== '') return firstSentence(plain);
  }
  return null;
}

function withoutMarkup(line: string): string {
  return line
    .trim()
    .replace(/^#+\s*/, '')
    .replace(/^[>*+-]\s+/, '')
    .replace(/^\d+(?:\.\s+|、\s*)/, '')
    .replace(/\[([^[\]]*)\]\((?:[^()]|\([^()]*\))*\)/g, '$1')
    .replace(/\*\*|__|`/g, '')
    .trim();
}

/** A word that is a path, whatever quotes and commas are around it. */
const PATH_TOKEN =
  /^["'“”‘’「」『』，,。:：;；]*(?:\/.*[^"'“”‘’「」『』，,。:：;；]|~\/|\.\.?\/|[A-Za-z]:[\\/])/;

function withoutPaths(line: string): string {
  const holdsPath = (text: string) => text.split(/\s+/).some((word) => PATH_TOKEN.test(word));
  return line
    .replace(/[(（]([^()（）]*)[)）]/g, (whole, inner: string) => (holdsPath(inner) ? '' : whole))
    .split(/\s+/)
    .filter((word) => !PATH_TOKEN.test(word))
    .join(' ')
    .trim();
}

function firstSentence(line: string): string | null {
  const end = line.search(/[。！？；!?;]|\.(?:\s|$)/);
  const sentence = end < 0 ? line : line.slice(0, end);
  return (
    sentence
      .trim()
      .replace(/[：:，,]+$/, '')
      .trim() || null
  );
}

/** The program that a shell command runs, with its subcommand. */
export function shellHead(command: string | null | undefined): string | null {
  const piece = command
    ?.split(/&&|\|\||[;\n|]/)
    .map((part) => part.trim())
    .find((part) => part !== '' && !/^(?:(?:cd|export|set|source|\.)\s|[A-Za-z_]\w*=)/.test(part));
  const [first = '', second] = piece?.split(/\s+/) ?? [];
  const program = basename(first);
  if (!/^[\w.+-]+$/.test(program)) return null;
  return second && /^[^-\\/'"@=$`~*?][^\\/'"@=$`~*?]*$/.test(second) ? `${program} ${second}` : program;
}

export function hostOf(url: string): string | null {
  const address = parseUrl(url);
  if (address?.protocol !== 'http:' && address?.protocol !== 'https:') return null;
  return address.hostname.replace(/^www\./, '') || null;
}
