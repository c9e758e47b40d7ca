/**
 * The functions that the properties of a surface may call, with the implementations of those that only compute a value.
 */
import { RecentMap } from '@/utils/RecentMap';
import { extendScope, safeEvaluate, type UiScope } from '../inline/uiExpression';
import { asNum, finiteNumber, itemText } from '../inline/uiValues';
import { runAgentPattern } from './agentPattern';
import { getByPointer, resolveDataPointer, unescapeA2uiLiteralString } from './dataPointer';

/** The context in which a value is computed. */
export type A2uiEvaluationContext = {
  dataModel: Readonly<Record<string, unknown>>;
  /** The path of the item that a template is repeating. Empty outside a template. */
  scopePath: string;
  itemIndex?: number;
  /** True only while handling the user's press. */
  allowActivation: boolean;
};

type Inputs = Readonly<Record<string, unknown>>;
type LocalFunction = (inputs: Inputs, context: A2uiEvaluationContext) => unknown;

export type A2uiFunctionDefinition = {
  name: string;
  /** True for a function with an effect outside the surface, which runs only in response to a press. */
  requiresUserActivation: boolean;
  /** Undefined for a function that the action dispatcher runs. */
  run?: LocalFunction;
};

const passive = (name: string, run?: LocalFunction): A2uiFunctionDefinition => ({
  name,
  requiresUserActivation: false,
  run,
});
const activated = (name: string): A2uiFunctionDefinition => ({
  name,
  requiresUserActivation: true,
});

const FUNCTION_DEFINITIONS: readonly A2uiFunctionDefinition[] = [
  passive('@index', ({ offset }, { itemIndex = 0 }) => itemIndex + asNum(offset)),
  passive('required', ({ value }) => isFilled(value)),
  passive('regex', ({ value, pattern }) => {
    const result = runAgentPattern(itemText(pattern), itemText(value));
    // A pattern that isn't run counts as matched, because the user could not satisfy it.
    return !result.isRun || result.match !== null;
  }),
  passive('length', ({ value, min, max }) =>
    isWithin((Array.isArray(value) ? value : itemText(value)).length, min, max),
  ),
  passive('numeric', ({ value, min, max }) => {
    const number = finiteNumber(value);
    return number !== undefined && isWithin(number, min, max);
  }),
  passive('email', ({ value }) => typeof value === 'string' && EMAIL.test(value.trim())),
  passive('formatString', (inputs, context) =>
    interpolateFormatString(itemText(inputs.value ?? inputs.template), inputs, context),
  ),
  passive('formatNumber', ({ value, decimals, grouping }) =>
    numberFormat({ decimals: placesOf(decimals), useGrouping: grouping !== false }).format(asNum(value)),
  ),
  passive('formatCurrency', ({ value, currency, decimals }) =>
    formatCurrency(
      asNum(value),
      typeof currency === 'string' && currency ? currency.toUpperCase() : 'USD',
      placesOf(decimals) ?? 2,
    ),
  ),
  passive('formatDate', ({ value, format }) => formatDate(itemText(value), itemText(format) || 'YYYY-MM-DD')),
  passive('pluralize', ({ count, value, zero, one, other }) => {
    const number = asNum(count ?? value);
    return itemText((number === 0 ? zero : number === 1 ? one : null) ?? other);
  }),
  activated('openUrl'),
  passive('and', ({ values }) => listOf(values).every(Boolean)),
  passive('or', ({ values }) => listOf(values).some(Boolean)),
  passive('not', ({ value }) => !value),
  activated('callMcpTool'),
  passive('transformData', ({ data, value, expr, query }, { dataModel }) => {
    const input = data ?? value;
    const expression = [expr, query].find((text) => typeof text === 'string');
    return expression ? compute(expression, [dataModel, { data: input, value: input }], input) : input;
  }),
  passive('updateDataModel'),
  passive('split', ({ value, delimiter }) => {
    const text = itemText(value);
    return text ? text.split(itemText(delimiter ?? ',')).map((part) => part.trim()) : [];
  }),
  passive('regexCapture', ({ value, pattern, group }) => {
    const result = runAgentPattern(itemText(pattern), itemText(value));
    if (!result.isRun || !result.match) return null;
    return result.match[asNum(group, 1)] ?? result.match[0];
  }),
  passive('calc', ({ expr, ...inputs }, { dataModel, itemIndex }) => {
    const index = itemIndex === undefined ? {} : { index: itemIndex };
    return expr ? compute(expr, [dataModel, inputs, index], null) : null;
  }),
  activated('callPluginRpc'),
];

/** Each name occurs in one catalogue only, so a call is understood even if it names another. */
export function getFunctionDefinition(name: string): A2uiFunctionDefinition | undefined {
  return FUNCTION_DEFINITIONS.find((known) => known.name === name);
}

/**
 * Replaces each "${name}" with the named value, or else with the data at that path. "\${" is an escaped "${" that
 * starts no placeholder.
 */
export function interpolateFormatString(
  template: string,
  named: Inputs,
  { dataModel, scopePath }: A2uiEvaluationContext,
): string {
  let charsLeft = FILLED_MAX_CHARS;
  return template.replace(PLACEHOLDER, (written, inner = '', end = '') => {
    // An escape, or the rest of a text without any further complete placeholder.
    if (!end) return unescapeA2uiLiteralString(written);
    const name = inner.trim();
    if (!name || charsLeft < 0) return '';
    const text = itemText(
      Object.hasOwn(named, name) ? named[name] : getByPointer(dataModel, resolveDataPointer(name, scopePath)),
    );
    charsLeft -= text.length;
    return text;
  });
}

const PLACEHOLDER = /\\\$\{|\$\{([^}]+)(\}?)/g;

/**
 * Once the text is this long, placeholders stay empty, since a template may include all of the data a thousand times.
 */
const FILLED_MAX_CHARS = 100_000;

/** The lookahead finds an early end of the address before the pattern tries every position of the last dot. */
const EMAIL = /^[^\s@]+@(?=[^\s@]+$)[^\s@]+\.[^\s@]/;

/** Names in later scopes override those in earlier ones. */
function compute(expression: unknown, scopes: readonly UiScope[], fallback: unknown): unknown {
  return safeEvaluate(itemText(expression), scopes.reduce(extendScope), fallback);
}

function isFilled(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() !== '';
  return Array.isArray(value) ? value.length > 0 : value !== null && value !== undefined;
}

function listOf(values: unknown): readonly unknown[] {
  return Array.isArray(values) ? values : [];
}

function isWithin(number: number, min: unknown, max: unknown): boolean {
  return number >= (bound(min) ?? number) && number <= (bound(max) ?? number);
}

/** Null and unreadable values mean that there is no bound. */
function bound(value: unknown): number | undefined {
  return value === null ? undefined : finiteNumber(value);
}

function placesOf(decimals: unknown): number | undefined {
  const places = bound(decimals);
  return places === undefined ? undefined : Math.min(6, Math.max(0, Math.trunc(places)));
}

type NumberStyle = { decimals?: number; useGrouping?: boolean; currency?: string };

/** Creating a formatter takes far longer than using it. */
const formats = new RecentMap<string, Intl.NumberFormat>(50);

function numberFormat({ decimals, useGrouping = true, currency }: NumberStyle): Intl.NumberFormat {
  const key = `${decimals} ${useGrouping} ${currency}`;
  const known = formats.get(key);
  if (known) return known;
  const format = new Intl.NumberFormat('en-US', {
    useGrouping,
    ...(decimals !== undefined && { minimumFractionDigits: decimals, maximumFractionDigits: decimals }),
    ...(currency && { style: 'currency', currency }),
  });
  formats.set(key, format);
  return format;
}

function formatCurrency(value: number, currency: string, decimals: number): string {
  try {
    return numberFormat({ currency, decimals }).format(value);
  } catch {
    // The formatter throws when the text doesn't look like a currency code.
    return `${currency} ${value.toFixed(decimals)}`;
  }
}

const DATE_TIME = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?)\s*(Z|[-+]\d\d:?\d\d)?)?$/i;

/** Formats the time in UTC. A time without a zone is read as UTC, so that it appears as it was written. */
function formatDate(text: string, format: string): string {
  const [, day, time = '00:00', zone = 'Z'] = DATE_TIME.exec(text.trim()) ?? [];
  const date = new Date(`${day}T${time}${zone.replace(/(\d\d)(\d\d)$/, '$1:$2').toUpperCase()}`);
  if (Number.isNaN(date.getTime())) return text;
  const iso = date.toISOString();
  if (format === 'ISO') return iso;
  return format
    .replace('YYYY', iso.slice(0, 4))
    .replace('MM', iso.slice(5, 7))
    .replace('DD', iso.slice(8, 10))
    .replace('HH', iso.slice(11, 13))
    .replace('mm', iso.slice(14, 16));
}
