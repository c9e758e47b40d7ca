/** What the app doesn't need of large lists: machines answer without these parts, so less goes over the wire. */

/** For each list operation, the parts of its answer to leave out; "[]" stands for every element of a list. */
export const LIST_RPC_OMIT = {
  'list-skills': ['skills[].instructions'],
  'list-scheduled-tasks': ['tasks[].state.outcomes[].summary', 'tasks[].task_prompt'],
  'list-sessions': [
    'sessions[].projection.openTarget',
    'sessions[].projection.role',
    'sessions[].projection.id',
    'sessions[].projection.legacy.metadataFlavor',
    'sessions[].projection.legacy.source',
    'sessions[].projection.legacy.ownerKind',
  ],
  'list-host-plugins': ['plugins[].recommendations[].prompt', 'plugins[].installDir'],
} as const;

/** How large one row of each list may be. */
export const LIST_RPC_ROW_BUDGET_BYTES = {
  'list-skills': 2048,
  'list-scheduled-tasks': 3072,
  'list-sessions': 2400,
  'list-host-plugins': 6144,
} as const;

export const LIST_SKILLS_LOAD_ERRORS_BUDGET_BYTES = 12_288;

const EACH = '[]';

/** A copy of the value without the named parts. */
export function applyOmit(value: unknown, paths: readonly string[]): unknown {
  const text = JSON.stringify(value);
  if (text === undefined) return undefined;
  const copy: unknown = JSON.parse(text);
  for (const path of paths) omit(copy, path.split('.').flatMap(stepsOf));
  return copy;
}

/** "rows[][]" is the property "rows", each element of it, and each element of those. */
function stepsOf(segment: string): string[] {
  const [, name = segment, brackets = ''] = /^([^[\]]*)((?:\[\])+)$/.exec(segment) ?? [];
  const each = Array.from({ length: brackets.length / EACH.length }, () => EACH);
  return name ? [name, ...each] : each;
}

function omit(value: unknown, [step, ...rest]: readonly string[]): void {
  if (typeof value !== 'object' || value === null || step === undefined) return;
  if (step === EACH) {
    if (!Array.isArray(value)) return;
    if (rest.length === 0) value.length = 0;
    else for (const element of value) omit(element, rest);
  } else if (!Array.isArray(value) && Object.hasOwn(value, step)) {
    if (rest.length === 0) Reflect.deleteProperty(value, step);
    else omit(Reflect.get(value, step), rest);
  }
}
