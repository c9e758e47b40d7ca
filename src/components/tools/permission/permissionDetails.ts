/** What the user is told of a tool's input when an agent asks for permission. */
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { asJsonObject, isJsonObject, jsonStart } from '@/utils/json';
import { resolvePath } from '@/utils/paths';
import { knownTools, knownToolTitle } from '../knownTools';
import { stringifyToolCommand } from '../toolText';

export type PermissionDetailRow = {
  label: string;
  value: string;
  monospace?: boolean;
  /** The value may take a second line. */
  wraps?: boolean;
};

const ROWS_MAX = 5;
const VALUE_MAX_CHARS = 180;
const SUMMARY_FIELDS = 3;
const SUMMARY_VALUE_MAX_CHARS = 80;
const PATH_FIELDS = ['file_path', 'target_file', 'path', 'notebook_path'];
/** What an agent's maker adds for itself. */
const VENDOR_FIELDS: ReadonlySet<string> = new Set(['_vendor', '_vendor_options']);

/** @param label names the one row of an input of which nothing is known */
export function buildDetails(
  label: string,
  input: unknown,
  metadata: Metadata | null,
): PermissionDetailRow[] {
  const fields = asJsonObject(input);
  const command = commandFromInput(input);
  const foundPath = firstPath(fields);
  const path = foundPath && resolvePath(foundPath, metadata);
  const { edits, content } = fields;

  const code = (text: string, value: string | null) => value && { label: text, value, monospace: true };
  const rows = [
    command && { label: t('tools.permissionCommand'), value: command, monospace: true, wraps: true },
    foundPath !== command && code(t('tools.permissionPath'), path),
    code(t('tools.permissionUrl'), firstText(fields, ['url', 'uri'])),
    code(t('tools.permissionQuery'), firstText(fields, ['query', 'pattern', 'regex'])),
    code(t('tools.permissionCwd'), firstText(fields, ['cwd', 'working_dir'])),
    Array.isArray(edits) && { label: t('tools.permissionEdits'), value: String(edits.length) },
    typeof content === 'string' && {
      label: t('tools.permissionContent'),
      value: t('tools.permissionCharacterCount', { count: content.length }),
    },
    detailsRow(firstText(fields, ['description', 'prompt', 'task'])),
  ].filter((row) => !!row);
  if (rows.length > 0) return rows.slice(0, ROWS_MAX);
  const summary = summarize(input);
  return summary ? [{ label, value: summary, monospace: true }] : [];
}

function detailsRow(value: string | null): PermissionDetailRow | null {
  return value === null ? null : { label: t('profile.details'), value, wraps: true };
}

export function commandFromInput(input: unknown): string | null {
  const { command, cmd, parsed_cmd: parsed } = asJsonObject(input);
  return (
    stringifyToolCommand(command) ??
    compact(cmd) ??
    compact(firstEntry(parsed).cmd) ??
    compact(firstEntry(parsed).command)
  );
}

/** The tool as a request names it: by its own name, and by what the app knows of it. */
export function toolDisplay(tool: ToolCall, metadata: Metadata | null): string {
  const { name } = tool;
  const known = knownTools.get(name);
  const context = { tool, metadata };
  const more =
    known?.extractSubtitle?.(context) || known?.extractStatus?.(context) || knownToolTitle(context);
  return more && more !== name ? `${name} · ${more}` : name;
}

function firstPath(fields: Record<string, unknown>): string | null {
  return (
    firstText(fields, PATH_FIELDS) ??
    compact(firstEntry(fields.locations).path) ??
    compact(firstEntry(fields.items).path)
  );
}

function firstText(fields: Record<string, unknown>, keys: readonly string[]): string | null {
  for (const key of keys) {
    const text = compact(fields[key]);
    if (text !== null) return text;
  }
  return null;
}

function firstEntry(list: unknown): Record<string, unknown> {
  return asJsonObject(Array.isArray(list) ? list[0] : null);
}

function summarize(input: unknown): string | null {
  if (!isJsonObject(input)) return compact(input);
  const told = Object.entries(input)
    .filter(([key, value]) => !VENDOR_FIELDS.has(key) && value != null)
    .slice(0, SUMMARY_FIELDS)
    .flatMap(([key, value]) => {
      const text = compact(value, SUMMARY_VALUE_MAX_CHARS);
      return text === null ? [] : `${key}: ${text}`;
    });
  return told.join(' · ') || null;
}

/** A value in a few words; null where there is nothing to read. */
function compact(value: unknown, maxChars = VALUE_MAX_CHARS): string | null {
  if (value === null || value === undefined) return null;
  const text = typeof value === 'string' ? value.trim() : jsonStart(value, maxChars);
  return (text.length > maxChars ? `${text.slice(0, maxChars - 1)}...` : text) || null;
}
