/** Describes in a few words what one tool call did. */
import { isJsonObject } from '@/utils/json';
import { shownFileName } from '../../attachments/fileNames';
import {
  cleanHumanStepTitle,
  hostOf,
  onOneLine,
  shellHead,
  TOOL_STEP_MAX,
  textWidth,
  truncateStepText,
} from './toolStepText';

export type ToolStepKind =
  | 'intent'
  | 'plan'
  | 'delegate'
  | 'memory'
  | 'search'
  | 'open'
  | 'operate'
  | 'view'
  | 'find'
  | 'read'
  | 'write'
  | 'edit'
  | 'run'
  | 'image'
  | 'computer'
  | 'skill'
  | 'other';

/**
 * A null detail means that the input held nothing fit to show; the kind still stands on its own.
 */
export type ToolStep = { kind: ToolStepKind; detail: string | null };

type Input = Record<string, unknown>;

/** The width of a detail that is copied from the input. */
const DETAIL_MAX = 20;

/**
 * Names are looked up here after trimming and lowercasing, so an entry with a capital letter would
 * never match.
 */
export const PLAN_TOOLS: ReadonlySet<string> = new Set(['update_plan', 'update plan', 'todowrite']);

const PLAN_ITEM_RUNNING: ReadonlySet<string> = new Set([
  'in_progress',
  'in-progress',
  'inprogress',
  'running',
]);

/**
 * Commands are lowercased before the lookup, so the keys must be lowercase too. A command that is
 * absent here counts as "operate".
 */
const BROWSER_COMMANDS: ReadonlyMap<string, ToolStepKind> = new Map([
  ['open', 'open'],
  ['new-tab', 'open'],
  ['screenshot', 'view'],
  ['semantic-snapshot', 'view'],
  ['semantic-search', 'view'],
  ['semantic-inspect', 'view'],
  ['page-info', 'view'],
]);

/** Null for a tool without a name. */
export function describeToolStep(tool: { name: string; input?: unknown }): ToolStep | null {
  const name = tool.name.trim().toLowerCase();
  if (name === '') return null;
  // Input that is not an object, such as a raw string, becomes an empty record, so that the
  // lookups below find nothing instead of failing.
  const input = isJsonObject(tool.input) ? tool.input : {};
  const args = recordOf(input.args);

  // A stated reason wins over whatever the name and input would give, so it is looked for before a
  // step is derived.
  const reason = firstTitle([input.description, recordOf(args.action).reason, recordOf(input.action).reason]);
  if (reason) return intentStep(reason.title);

  const step = derivedStep(name, input, args);
  // These texts are weaker than a reason: they replace the derived step only under the conditions
  // below.
  const hint = firstTitle([input.instruction, input.expect, args.expect]);
  if (!hint) return step;
  // Measured on the whole text, not on the cleaned title: 57 ASCII characters are 28.5 wide and
  // count as long, even if the first sentence is short.
  const isLong = textWidth(onOneLine(hint.text)) > TOOL_STEP_MAX;
  // An unknown tool takes the hint at any length, cut to fit. A known one takes it only if it has
  // no detail of its own and the hint is short; otherwise its kind says more.
  return step.kind === 'other' || (step.detail === null && !isLong) ? intentStep(hint.title) : step;
}

export function sameToolStep(a: ToolStep | null | undefined, b: ToolStep | null | undefined): boolean {
  // Two missing steps are equal only if both are null or both undefined. Null against undefined
  // gives false.
  return a && b ? a.kind === b.kind && a.detail === b.detail : a === b;
}

function intentStep(title: string): ToolStep {
  return { kind: 'intent', detail: truncateStepText(title, TOOL_STEP_MAX) };
}

/** The first text of which anything is left after cleaning. */
function firstTitle(candidates: readonly unknown[]): { text: string; title: string } | null {
  for (const candidate of candidates) {
    const text = textOf(candidate);
    const title = text && cleanHumanStepTitle(text);
    if (text && title) return { text, title };
  }
  return null;
}

/** Derives the step from the tool's name and input. If a name fits several families, the first one counts. */
function derivedStep(name: string, input: Input, args: Input): ToolStep {
  // Matches parts anywhere in the name, so the order of the checks below decides: "memory_search"
  // must meet "memory" before "search", and "notebookedit" counts as "read" because "notebook"
  // comes before "edit".
  const has = (...parts: string[]) => parts.some((part) => name.includes(part));
  const step = (kind: ToolStepKind, detail?: string | null): ToolStep => ({
    kind,
    detail: (detail && truncateStepText(detail, DETAIL_MAX)) || null,
  });

  if (PLAN_TOOLS.has(name)) return step('plan', runningPlanItem(input));
  if (name === 'dispatch_task' || name === 'send_to_thread' || has('task_thread')) {
    return step('delegate', dispatchedTitle(input));
  }
  if (has('memory')) return step('memory', textOf(input.query));
  if (name === 'websearch' || has('web_search')) return step('search', textOf(input.query));
  if (name === 'fetch' || name === 'webfetch' || has('web_fetch')) return step('open', hostIn(input.url));
  if (name === 'browser') return step(browserStepKind(input), browserPage(input, args));
  if (name === 'glob') return step('find');
  if (name === 'grep' || has('search')) {
    return step('search', plainWords(input.query) ?? plainWords(input.pattern));
  }
  if (name === 'view' || has('read', 'notebook')) return step('read', inputFileName(input));
  // The exact name has to be tested before the next line, which would turn it into "edit" because
  // it also contains "write".
  if (name === 'write') return step('write', inputFileName(input));
  if (has('edit', 'patch', 'write')) return step('edit', inputFileName(input));
  if (name === 'list' || name === 'ls') return step('find');
  if (name === 'bash' || name === 'shell' || has('exec', 'command')) {
    // The second field is tried not only when the first is missing, but also when no program can
    // be read from it.
    return step('run', shellHead(textOf(input.command)) ?? shellHead(textOf(input.cmd)));
  }
  if (name === 'generate_image' || has('image_generation')) return step('image');
  if (name === 'computer_use' || name === 'screenshot') return step('computer');
  return step(name === 'skill' ? 'skill' : 'other');
}

function runningPlanItem(input: Input): string | null {
  // The first field that is neither null nor undefined is used, even if it is an empty list or no
  // list at all; the later ones are not tried then.
  const plan = input.todos ?? input.newTodos ?? input.items ?? input.plan;
  if (!Array.isArray(plan)) return null;
  for (const item of plan.map(recordOf)) {
    // An item without a status is looked up as an empty string, which is not in the set, and is
    // skipped.
    if (!PLAN_ITEM_RUNNING.has(textOf(item.status)?.toLowerCase() ?? '')) continue;
    const title = cleanHumanStepTitle(firstText(item.content, item.task, item.text, item.title, item.step));
    // A running item whose text cleans down to nothing doesn't end the search; a later running one
    // can still give the title.
    if (title !== null) return title;
  }
  return null;
}

function dispatchedTitle(input: Input): string | null {
  // Of several tasks, the first one names the step, and only if the call has no title or label
  // itself.
  const task = firstRecord(input.tasks);
  return cleanHumanStepTitle(firstText(input.title, input.label, task.title, task.label));
}

function browserStepKind(input: Input): ToolStepKind {
  return BROWSER_COMMANDS.get(textOf(input.command)?.toLowerCase() ?? '') ?? 'operate';
}

function browserPage(input: Input, args: Input): string | null {
  // A title given for the call beats the page's own title, and the host is the last resort. Within
  // each pair, the nested arguments come first.
  return (
    firstText(args.title, input.title) ??
    firstText(args.pageTitle, input.pageTitle) ??
    hostIn(firstText(args.url, input.url))
  );
}

function inputFileName(input: Input): string | null {
  const path = firstText(
    input.file_path,
    input.filePath,
    input.path,
    input.notebook_path,
    firstRecord(input.locations).path,
  );
  return path && shownFileName(path);
}

/** A search text that a person can read; a pattern says nothing in a title. */
function plainWords(value: unknown): string | null {
  const text = textOf(value);
  // "needle" passes, while "a|b" gives null, which lets the caller go on to its next field.
  return text !== null && !/[*?\\/|^$()[\]{}<>=]/.test(text) ? text : null;
}

function hostIn(value: unknown): string | null {
  const url = textOf(value);
  return url && hostOf(url);
}

function firstText(...values: unknown[]): string | null {
  for (const value of values) {
    const text = textOf(value);
    if (text !== null) return text;
  }
  return null;
}

function textOf(value: unknown): string | null {
  // Blank strings become null here, so callers can chain fallbacks with `??` and never meet an
  // empty text.
  return (typeof value === 'string' && value.trim()) || null;
}

function recordOf(value: unknown): Input {
  return isJsonObject(value) ? value : {};
}

function firstRecord(list: unknown): Input {
  // An empty list gives an empty record, so callers can read fields from the result without a
  // check.
  return recordOf(Array.isArray(list) ? list[0] : undefined);
}
