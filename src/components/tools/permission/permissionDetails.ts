/** What a permission request shows of a tool's input. */
import type { z } from 'zod';
import { type DetailRow, toolLabel } from '@/attention/cardTitles';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { KnownToolName } from '@/sync/transcript/items/toolTraits';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { resolvePath } from '@/utils/paths';
import { revealHidden } from '@/utils/revealHidden';
import { knownTools, knownToolTitle } from '../knownTools';
import { toolInputSchemas } from '../toolSchemas';
import { hasToolValue, stringifyToolCommand, toolValueText } from '../toolText';
import { askUserQuestions } from '../views/askUserAnswers';

/** Most fields that get rows of their own; the rest share one. */
const FIELD_ROWS_MAX = 30;
/** A longer command is cut in the name of its request, and whole below. */
const SPOKEN_MAX_CHARS = 200;
const PATH_FIELDS = ['file_path', 'target_file', 'path', 'notebook_path'];
/** The fields that a tool's own view shows whole, if it can read the input. */
const FIELDS_IN_VIEW: ReadonlyMap<string, FieldsInView> = new Map<KnownToolName, FieldsInView>([
  ['Edit', { schema: toolInputSchemas.Edit, fields: ['old_string', 'new_string'] }],
  ['MultiEdit', { schema: toolInputSchemas.MultiEdit, fields: ['edits'] }],
  ['Write', { schema: toolInputSchemas.Write, fields: ['content'] }],
  ['ExitPlanMode', { schema: toolInputSchemas.ExitPlanMode, fields: ['plan'] }],
]);
type FieldsInView = { schema: z.ZodType; fields: readonly string[] };
/** Fields that an agent's vendor adds for itself come last. */
const VENDOR_FIELD = /^_vendor/;

/**
 * The whole input of a tool, since nobody should allow what they have not seen: first what many tools have in common,
 * then the other fields by their own names.
 * @param tool names the one row of an input without fields
 */
export function buildDetails(tool: string, input: unknown, metadata: Metadata | null): DetailRow[] {
  if (!isJsonObject(input)) {
    const value = wholeText(input);
    return value ? [{ label: tool, value, monospace: true }] : [];
  }
  const view = FIELDS_IN_VIEW.get(tool);
  const fieldsInView = view?.schema.safeParse(input).success ? view.fields : [];
  const shownFields = new Set<string>();
  const rows: DetailRow[] = [];
  const addRow = (name: string, fields: readonly string[], read = wholeText, monospace = true): boolean => {
    const field = fields.find((key) => !shownFields.has(key) && read(input[key]) !== null);
    if (field === undefined) return false;
    shownFields.add(field);
    const isInView = fieldsInView.includes(field);
    rows.push({ label: name, value: read(input[field]) ?? '', monospace, ...(isInView && { isInView }) });
    return true;
  };
  const readPath = (value: unknown) => pathText(value, metadata);
  const readPlaces = (value: unknown) => placesText(value, metadata);

  const command = commandFromInput(input);
  if (command) {
    rows.push({ label: t('tools.permissionCommand'), value: command, monospace: true });
    // Some tools name the command twice, or add the steps of which it consists.
    for (const field of ['command', 'cmd', ...PATH_FIELDS]) {
      if (stringifyToolCommand(input[field]) === command) shownFields.add(field);
    }
    const steps = commandSteps(input);
    if (steps.length > 0 && steps.every((step) => command.includes(step))) shownFields.add('parsed_cmd');
  }
  if (!addRow(t('tools.permissionPath'), PATH_FIELDS, readPath)) {
    addRow(t('tools.permissionPath'), ['locations'], readPlaces);
  }
  addRow(t('tools.permissionUrl'), ['url', 'uri']);
  addRow(t('tools.permissionQuery'), ['query', 'pattern', 'regex']);
  addRow(t('tools.permissionCwd'), ['cwd', 'working_dir']);
  addRow(t('tools.permissionEdits'), ['edits']);
  addRow(t('tools.permissionContent'), ['content']);
  addRow(t('profile.details'), ['description', 'prompt', 'task'], wholeText, false);

  const fields = Object.entries(input).filter(([field]) => !shownFields.has(field));
  const isVendors = ([field]: [string, unknown]) => VENDOR_FIELD.test(field);
  const others = [...fields.filter((entry) => !isVendors(entry)), ...fields.filter(isVendors)];
  for (const [field] of others.slice(0, FIELD_ROWS_MAX)) addRow(field, [field]);
  const rest = others.slice(FIELD_ROWS_MAX);
  if (rest.length > 0) {
    rows.push({ label: '…', value: toolValueText(Object.fromEntries(rest)), monospace: true });
  }
  return rows;
}

/** The whole command line, under whatever name the tool takes it. */
export function commandFromInput(input: unknown): string | null {
  const { command, cmd } = asJsonObject(input);
  return (
    stringifyToolCommand(command) ?? stringifyToolCommand(cmd) ?? (commandSteps(input).join('\n') || null)
  );
}

function commandSteps(input: unknown): string[] {
  const { parsed_cmd: parsed } = asJsonObject(input);
  return (Array.isArray(parsed) ? parsed : []).flatMap((entry) => {
    const step = asJsonObject(entry);
    return stringifyToolCommand(step.cmd) ?? stringifyToolCommand(step.command) ?? [];
  });
}

/** The tool's own name, and what this call is about, or else the name that people know the tool by. */
export function toolLine(tool: ToolCall, metadata: Metadata | null): string {
  const context = { tool, metadata };
  const more = knownTools.get(tool.name)?.extractSubtitle?.(context) || knownToolTitle(context);
  return revealHidden(more && more !== tool.name ? `${tool.name} · ${more}` : tool.name);
}

/** The tool by the name that people know it by, and what this call is about. */
function toolNames(tool: ToolCall, metadata: Metadata | null): string[] {
  const known = knownTools.get(tool.name);
  const context = { tool, metadata };
  const name = knownToolTitle(context) || toolLabel(tool.name);
  const more = known?.extractSubtitle?.(context) || known?.extractStatus?.(context);
  return (more && more !== name ? [name, more] : [name]).map(revealHidden);
}

type AskedTool = { tool: string; arguments?: unknown };

/** The request in one sentence for screen readers, such as "Your permission is needed: Terminal, ls". */
export function requestInWords(request: AskedTool, metadata: Metadata | null): string {
  return t('common.labelled', requestWords(request, metadata));
}

/** What the user is asked for, and what it is about. */
export function requestWords(
  { tool: name, arguments: input }: AskedTool,
  metadata: Metadata | null,
): { label: string; value: string } {
  const [question] = name === 'AskUserQuestion' ? askUserQuestions(input) : [];
  if (question) {
    return { label: t('i18nSession.choiceNeeded'), value: revealHidden(question.question) };
  }
  const names = toolNames(pendingCall(name, input), metadata);
  const command = commandFromInput(input);
  if (command) names.push(revealHidden(shortened(command)));
  const value = t('common.list', { labels: [...new Set(names)] });
  return { label: t('i18nSession.permissionNeeded'), value };
}

function shortened(command: string): string {
  return command.length > SPOKEN_MAX_CHARS ? `${command.slice(0, SPOKEN_MAX_CHARS)}…` : command;
}

/** The call that a request is about. */
export function pendingCall(name: string, input: unknown, createdAt = Date.now()): ToolCall {
  return {
    name,
    state: 'running',
    input,
    createdAt,
    startedAt: null,
    completedAt: null,
    description: null,
  };
}

function pathText(value: unknown, metadata: Metadata | null): string | null {
  const path = wholeText(value);
  return path && resolvePath(path, metadata);
}

/** The paths of a list of files, one a line. Null if the list has further fields, which would stay hidden. */
function placesText(places: unknown, metadata: Metadata | null): string | null {
  if (!Array.isArray(places)) return null;
  const paths = places.flatMap((place) => {
    const { path, ...others } = asJsonObject(place);
    return (Object.keys(others).length === 0 && pathText(path, metadata)) || [];
  });
  return paths.length === places.length ? paths.join('\n') || null : null;
}

/** Null where there is nothing to read. */
function wholeText(value: unknown): string | null {
  return hasToolValue(value) ? toolValueText(value).trim() || null : null;
}
