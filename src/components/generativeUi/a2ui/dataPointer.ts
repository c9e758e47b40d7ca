/** JSON Pointers (RFC 6901) into the data of a surface. Writing returns a changed copy. */
import { isJsonObject } from '@/utils/json';

/** A longer pointer writes nothing: data that is nested so deep could not be converted to JSON again. */
const POINTER_MAX_STEPS = 64;

const LIST_INDEX = /^(?:0|[1-9]\d{0,8})$/;

/** "/" and "" mean the whole. Empty steps, as after a trailing slash, are ignored. */
function stepsOf(pointer: string): string[] {
  return pointer
    .split('/')
    .filter((step) => step !== '')
    .map((step) => step.replace(/~1/g, '/').replace(/~0/g, '~'));
}

/** The value at a pointer; undefined when a step is missing. */
export function getByPointer(json: unknown, pointer: string): unknown {
  return stepsOf(pointer).reduce(memberOf, json);
}

function memberOf(container: unknown, step: string): unknown {
  if (Array.isArray(container)) return LIST_INDEX.test(step) ? container[Number(step)] : undefined;
  return isJsonObject(container) && Object.hasOwn(container, step) ? container[step] : undefined;
}

/**
 * Returns the JSON with a value at the pointer, and creates missing containers. In a list, "-" and any index past the end
 * append. With `deleteOnNull`, null and undefined remove the member.
 */
export function setByPointer(
  json: unknown,
  pointer: string,
  value: unknown,
  { deleteOnNull = false }: { deleteOnNull?: boolean } = {},
): unknown {
  const steps = stepsOf(pointer);
  if (steps.length > POINTER_MAX_STEPS) return json;
  return deleteOnNull && value == null ? removeAt(json, steps) : placeAt(json, steps, value);
}

function placeAt(container: unknown, steps: readonly string[], value: unknown): unknown {
  const [written, ...rest] = steps;
  if (written === undefined) return value;
  const parent = containerFor(container, written);
  const step = Array.isArray(parent) ? indexIn(parent, written) : written;
  if (step === null) return container;
  return withMember(parent, step, placeAt(memberOf(parent, step), rest, value));
}

/** A larger index than the next one would leave holes. */
function indexIn(list: readonly unknown[], step: string): string | null {
  if (step === '-') return String(list.length);
  return LIST_INDEX.test(step) ? String(Math.min(Number(step), list.length)) : null;
}

/** Returns the value if it can have members, and otherwise a new container that replaces it. */
function containerFor(value: unknown, step: string): unknown[] | Record<string, unknown> {
  if (Array.isArray(value) || isJsonObject(value)) return value;
  return step === '0' || step === '-' ? [] : {};
}

function removeAt(container: unknown, steps: readonly string[]): unknown {
  const [step, ...rest] = steps;
  if (step === undefined) return null;
  const member = memberOf(container, step);
  if (member === undefined) return container;
  const parent = containerFor(container, step);
  if (rest.length > 0) {
    const left = removeAt(member, rest);
    return left === member ? container : withMember(parent, step, left);
  }
  if (Array.isArray(parent)) return parent.filter((_, index) => index !== Number(step));
  return Object.fromEntries(Object.entries(parent).filter(([name]) => name !== step));
}

/** Builds the copy from its entries, since assigning to the key "__proto__" would change the object's prototype. */
function withMember(container: unknown[] | Record<string, unknown>, step: string, value: unknown): unknown {
  if (!Array.isArray(container)) {
    return Object.fromEntries(new Map(Object.entries(container)).set(step, value));
  }
  const copy = [...container];
  copy[Number(step)] = value;
  return copy;
}

/**
 * Converts a data path into an absolute pointer. A path that doesn't begin with "/" is relative to the scope, which is
 * the item that a template is repeating. "" and "." mean the item itself.
 */
export function resolveDataPointer(path: string, scopePath = ''): string {
  if (path.startsWith('/')) return path;
  return path === '' || path === '.' ? scopePath || '/' : `${scopePath}/${path}`;
}

/** In literal texts, "\${" is an escaped "${" that starts no placeholder. */
export function unescapeA2uiLiteralString(text: string): string {
  return text.replaceAll('\\${', '${');
}
