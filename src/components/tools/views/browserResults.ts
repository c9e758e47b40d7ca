/** Reads what agents do to a browser or a screen, and what they get back. */
import { readToolResultImage, type ToolResultImage } from '@/components/media/toolResultImages';
import { t } from '@/text';
import { isJsonObject, jsonStart, parseJson } from '@/utils/json';
import { inputOf } from '../toolRule';
import { toolValueText } from '../toolText';

/** Fields that control the tool and are no arguments of its command. */
const STEERING_KEYS: ReadonlySet<string> = new Set([
  'command',
  'args',
  'argv',
  'hidden',
  'background',
  'notify',
  'workdir',
  'cwd',
  'wait_timeout_secs',
  'hard_timeout_secs',
  'session_id',
  'sessionId',
  'profile_id',
  'profileId',
]);

/** Most characters of a line. */
const LINE_MAX_CHARS = 500;
const IMAGE_PATH = /\.(?:png|jpe?g|webp)$/i;

/** Names and values of a browser command's arguments. */
export function readArgs(input: unknown): [name: string, value: string][] {
  const fields = inputOf({ input });
  const args = new Map(
    Object.entries(fields).filter(([key]) => !STEERING_KEYS.has(key) && !key.startsWith('__')),
  );
  if (isJsonObject(fields.args)) for (const [key, value] of Object.entries(fields.args)) args.set(key, value);
  return [...args].flatMap(([key, value]) =>
    value === undefined || value === null ? [] : [[key, lineOf(value)] as [string, string]],
  );
}

/** What a finished command returned; undefined for nothing. */
export function browserResultData(result: unknown): unknown {
  const isJsonText = typeof result === 'string' && /^\s*[{[]/.test(result);
  const envelope = isJsonText ? parseJson(result) : result;
  if (typeof envelope !== 'object' || envelope === null) return undefined;
  return isJsonObject(envelope) && Object.hasOwn(envelope, 'data') ? envelope.data : envelope;
}

export function browserScreenshotPath(data: unknown): string | undefined {
  if (!isJsonObject(data)) return undefined;
  return [data.path, data.image_path, data.file].find(
    (path): path is string => typeof path === 'string' && IMAGE_PATH.test(path),
  );
}

export function browserDataText(data: unknown): string {
  return data === undefined || data === null ? '' : toolValueText(data);
}

export function summarizeData(command: unknown, data: unknown): string {
  if (data === undefined || data === null) return '';
  if (Array.isArray(data)) {
    const count = data.length;
    return command === 'tabs'
      ? t('tools.browserTabCount', { count })
      : t('tools.browserItemCount', { count });
  }
  if (!isJsonObject(data)) return lineOf(data);
  const { snapshotId: id, stats, title, url } = data;
  if (typeof id !== 'string')
    return [title, url].filter((part) => part && typeof part === 'string').join(' — ');
  const count = isJsonObject(stats) ? stats.nodeCount : undefined;
  return typeof count === 'number' ? t('tools.browserNodeCount', { count, id }) : id;
}

/** A picture of the screen, or else the action's result as a line of text. */
export function parseScreenResult(result: unknown): ToolResultImage | string {
  const image = readToolResultImage(result);
  return image && (image.type === 'screenshot' || image.images?.length) ? image : lineOf(result ?? '');
}

function lineOf(value: unknown): string {
  return (typeof value === 'string' ? value : jsonStart(value, LINE_MAX_CHARS)).slice(0, LINE_MAX_CHARS);
}
