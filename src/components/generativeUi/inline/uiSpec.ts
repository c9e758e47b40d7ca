/** Reads the document that an agent writes for a panel, within limits. */
import { isJsonObject } from '@/utils/json';
import { asText } from './uiValues';

export const KNOWN_TYPES = [
  'row',
  'column',
  'grid',
  'card',
  'tabs',
  'divider',
  'spacer',
  'title',
  'text',
  'badge',
  'callout',
  'metric',
  'table',
  'chart',
  'progress',
  'list',
  'image',
  'keyvalue',
  'slider',
  'stepper',
  'select',
  'toggle',
  'checklist',
  'input',
  'button',
  'buttons',
] as const;

export type UiNodeType = (typeof KNOWN_TYPES)[number];

/** All other fields are unchecked, and read when the node renders. */
export type UiNode = {
  readonly type: UiNodeType;
  readonly children?: readonly UiNode[];
  readonly tabs?: readonly UiTab[];
  readonly [field: string]: unknown;
};

type UiTab = { readonly label: string; readonly children: readonly UiNode[] };

export type UiSpec = { title?: string; state: Record<string, unknown>; body: readonly UiNode[] };

export type UiSpecResult = { ok: true; spec: UiSpec; warnings: string[] } | { ok: false; error: string };

const MAX_NODES = 400;
const MAX_DEPTH = 12;

export function parseUiSpec(source: string): UiSpecResult {
  try {
    return readSpec(source.trim());
  } catch (error) {
    return { ok: false, error: messageOf(error) };
  }
}

function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : '';
}

function readSpec(source: string): UiSpecResult {
  if (!source) throw new Error('empty ui block');
  const { nodes, title, state } = documentOf(parseLenientJson(source));
  if (!Array.isArray(nodes)) throw new Error('ui block needs a "body" array');
  const reading: Reading = { nodes: 0, warnings: [] };
  const body = normalizeNodes(nodes, 0, reading);
  const { warnings } = reading;
  if (body.length === 0) throw new Error(warnings[0] ?? 'ui block has no renderable components');
  return {
    ok: true,
    spec: {
      title: typeof title === 'string' ? title : undefined,
      state: isJsonObject(state) ? state : {},
      body,
    },
    warnings,
  };
}

function parseLenientJson(source: string): unknown {
  try {
    return JSON.parse(source);
  } catch {
    try {
      return JSON.parse(relaxJson(source));
    } catch (error) {
      throw new Error(`invalid JSON: ${messageOf(error)}`);
    }
  }
}

/** Accepts a document, a list of nodes, or a single node. */
function documentOf(value: unknown): { nodes?: unknown; title?: unknown; state?: unknown } {
  if (Array.isArray(value)) return { nodes: value };
  if (!isJsonObject(value)) return {};
  if (typeof value.type === 'string' && !Object.hasOwn(value, 'body')) return { nodes: [value] };
  const { title, state, body, children, components } = value;
  return { nodes: body ?? children ?? components, title, state };
}

const STRING_OR_COMMENT = /"(?:[^"\\]+|\\[\s\S])*"?|\/\/[^\n]*\n?/g;

/** Removes line comments and trailing commas, even within texts. */
export function relaxJson(source: string): string {
  return source
    .replace(STRING_OR_COMMENT, (found) => (found.startsWith('"') ? found : '\n'))
    .replace(/,(\s*[\]}])/g, '$1');
}

/** The state of reading a document. */
type Reading = { nodes: number; warnings: string[] };

function normalizeNodes(nodes: readonly unknown[], depth: number, reading: Reading): UiNode[] {
  return nodes.flatMap((node) => normalizeNode(node, depth, reading) ?? []);
}

const numbers = new WeakMap<UiNode, number>();

/** The node's place in its document, which is the same whenever the document is read again. */
export function numberOf(node: UiNode): number {
  return numbers.get(node) ?? 0;
}

export function normalizeNode(node: unknown, depth: number, reading: Reading): UiNode | null {
  reading.nodes += 1;
  const number = reading.nodes;
  if (reading.nodes > MAX_NODES) throw new Error(`too many components (>${MAX_NODES})`);
  if (depth > MAX_DEPTH) throw new Error('nesting too deep');
  if (typeof node === 'string') return { type: 'text', value: node };
  if (!isJsonObject(node)) {
    reading.warnings.push('ignored a non-object component');
    return null;
  }
  const written = typeof node.type === 'string' ? node.type.toLowerCase() : '';
  const type = KNOWN_TYPES.find((known) => known === written);
  if (!type) {
    reading.warnings.push(`unknown component "${asText(node.type)}"`);
    return null;
  }
  const readList = (list: unknown) =>
    Array.isArray(list) ? normalizeNodes(list, depth + 1, reading) : undefined;
  const children = readList(node.children);
  const tabs =
    type === 'tabs' && Array.isArray(node.tabs)
      ? node.tabs.map((tab): UiTab => {
          const { label, children } = isJsonObject(tab) ? tab : {};
          return { label: asText(label), children: readList(children) ?? [] };
        })
      : undefined;
  const normalized: UiNode = { ...node, type, children, tabs };
  numbers.set(normalized, number);
  return normalized;
}

export function hasType(nodes: readonly UiNode[], wanted: UiNodeType): boolean {
  return nodes.some(
    ({ type, children = [], tabs = [] }) =>
      type === wanted || hasType(children, wanted) || tabs.some((tab) => hasType(tab.children, wanted)),
  );
}
