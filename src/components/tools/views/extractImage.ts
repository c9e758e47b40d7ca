/** Finds the image that a tool made, or the run that is making it, in whatever the tool answered or its run wrote. */
import { isJsonObject, parseJson } from '@/utils/json';

export type ExtractedImage =
  | { kind: 'uri'; uri: string; label?: string }
  /** The path of a file of the conversation. */
  | { kind: 'path'; path: string; label: string };

/** A shorter text of the same characters is more likely a word. */
const BASE64_MIN_CHARS = 200;
const BASE64_TEXT = /^[\w+/=\s-]+$/;
const WEB_ADDRESS = /https?:\/\/\S+/gi;
const PATH_WITH_QUERY = /\.(?:png|jpe?g|webp|gif)(?:[?#].*)?$/is;

const ADDRESS_FIELDS = ['image_url', 'imageUrl', 'url', 'uri'];
const DATA_FIELDS = ['data', 'base64', 'b64_json', 'image_base64', 'imageBase64'];
const TYPE_FIELDS = ['media_type', 'mime_type', 'mimeType'];
const PATH_FIELDS = ['image_path', 'imagePath', 'file_path', 'filePath', 'path', 'outputFile'];
/** Fields that may hold the image at a deeper level. */
const HOLDING_FIELDS = ['images', 'image', 'output', 'content', 'result', 'results', 'artifacts'];

type Fields = Readonly<Record<string, unknown>>;

export function extractRunId(result: unknown): string | null {
  const fields = typeof result === 'string' ? parseJson(result) : result;
  const id = isJsonObject(fields) ? firstString(fields, ['run_id', 'runId']) : null;
  if (id) return id;
  if (typeof result !== 'string') return null;
  return (/run_id\s*[:=]\s*([\w-]+)/.exec(result) ?? /runId\s*[:=]\s*([\w-]+)/.exec(result))?.[1] ?? null;
}

/** Returns the first image in the order of reading. */
export function extractImageFromAny(value: unknown): ExtractedImage | null {
  const seen = new Set<object>();
  // A list in place of recursion: a value may be nested deeper than the stack.
  const waiting = [value];
  while (waiting.length > 0) {
    const next = waiting.pop();
    if (typeof next === 'string') {
      const parsed = parseJson(next);
      if (parsed) waiting.push(parsed);
      else if (looksLikeBase64Image(next)) return { kind: 'uri', uri: base64Uri(next) };
    } else if (typeof next === 'object' && next !== null && !seen.has(next)) {
      seen.add(next);
      const found = isJsonObject(next) ? imageOf(next) : null;
      if (found) return found;
      const inside = Array.isArray(next)
        ? next
        : isJsonObject(next)
          ? HOLDING_FIELDS.map((field) => next[field])
          : [];
      for (let index = inside.length - 1; index >= 0; index--) waiting.push(inside[index]);
    }
  }
  return null;
}

export function extractImageFromLogs(log: string): ExtractedImage | null {
  const [dataUri] = /data:image\/[a-z\d.+-]+;base64,[\w+/=-]+/i.exec(log) ?? [];
  if (dataUri) return { kind: 'uri', uri: dataUri };
  const record = extractImageFromAny(parseJson(log.slice(log.indexOf('{'), log.lastIndexOf('}') + 1)));
  if (record) return record;
  const [, address] = /(?:图片 URL|image_url|image url|URL)\s*[:：]\s*(https?:\/\/\S+)/i.exec(log) ?? [];
  if (address) return { kind: 'uri', uri: address, label: address };
  return (
    firstPath(log, /(?:文件路径|文件|保存成功|saved generated image|saved image)\s*(?:[:：]\s*)?\//i) ??
    firstImageAddress(log) ??
    // The slashes of an address begin no path.
    firstPath(log.replace(WEB_ADDRESS, ' '), /\//)
  );
}

function firstImageAddress(log: string): ExtractedImage | null {
  for (const [address] of log.matchAll(WEB_ADDRESS)) {
    if (PATH_WITH_QUERY.test(address)) return { kind: 'uri', uri: address, label: address };
  }
  return null;
}

function imageOf(fields: Fields): ExtractedImage | null {
  const source = isJsonObject(fields.source) ? fields.source : {};
  const address = (uri: string): ExtractedImage => ({ kind: 'uri', uri, label: uri });

  const sourceData = base64Image(source, DATA_FIELDS.slice(0, 4));
  if (sourceData) return sourceData;
  const sourceAddress = firstString(source, ['url', 'image_url', 'imageUrl']);
  if (sourceAddress) return address(sourceAddress);
  const ownAddress = firstString(fields, ADDRESS_FIELDS);
  if (ownAddress) return address(ownAddress);
  const ownData = base64Image(fields, DATA_FIELDS);
  if (ownData) return ownData;
  const path = firstString(fields, PATH_FIELDS);
  return path && PATH_WITH_QUERY.test(path) ? { kind: 'path', path, label: path } : null;
}

function base64Image(fields: Fields, names: readonly string[]): ExtractedImage | null {
  const data = firstString(fields, names);
  if (!data || !looksLikeBase64Image(data)) return null;
  return { kind: 'uri', uri: base64Uri(data, firstString(fields, TYPE_FIELDS) ?? undefined) };
}

/** The first text that isn't blank, trimmed. */
function firstString(fields: Fields, names: readonly string[]): string | null {
  for (const name of names) {
    const value = fields[name];
    if (typeof value === 'string' && value.trim()) return value.trim();
  }
  return null;
}

function looksLikeBase64Image(text: string): boolean {
  const trimmed = text.trim();
  return (
    trimmed.startsWith('data:image/') || (trimmed.length > BASE64_MIN_CHARS && BASE64_TEXT.test(trimmed))
  );
}

function base64Uri(text: string, mediaType = 'image/png'): string {
  const trimmed = text.trim();
  return trimmed.startsWith('data:image/')
    ? trimmed
    : `data:${mediaType};base64,${trimmed.replace(/\s+/g, '')}`;
}

/**
 * The first path after the mark, up to its extension. Extensions are searched first, because Base64 is full of slashes
 * and a search from each of them would take too long.
 */
function firstPath(log: string, mark: RegExp): ExtractedImage | null {
  for (const line of log.split('\n')) {
    const ends = [...line.matchAll(/\.(?:png|jpe?g|webp|gif)/gi)].map(
      (match) => match.index + match[0].length,
    );
    const marked = ends.length > 0 ? mark.exec(line) : null;
    if (!marked) continue;
    const start = marked.index + marked[0].length - 1;
    const end = ends.find((at) => at > start);
    if (end === undefined) continue;
    const path = line.slice(start, end).trim();
    return { kind: 'path', path, label: path };
  }
  return null;
}
