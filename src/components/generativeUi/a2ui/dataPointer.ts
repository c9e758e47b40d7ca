/** JSON Pointers (RFC 6901) into the data of a surface. A write copies what lies on its way. */
import { isJsonObject } from '@/utils/json';

/** A pointer with more steps writes nothing: what lies so deep could not be written as JSON again. */
const POINTER_MAX_STEPS = 64;

const LIST_INDEX = /^(?:0|[1-9]\d{0,8})$/;

/** "/" and "" mean the whole; empty steps, as behind a last slash, are passed over. */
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
 * The JSON with a value at the pointer. Missing containers are made on the way. A list takes its next element at most,
 * since a far index would leave holes. With `deleteOnNull`, null and undefined take the member away.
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
  const [step, ...rest] = steps;
  if (step === undefined) return value;
  const held = containerFor(container, step);
  if (Array.isArray(held) && !(LIST_INDEX.test(step) && Number(step) <= held.length)) return container;
  return withMember(held, step, placeAt(memberOf(held, step), rest, value));
}

/** What can't hold members makes room for a container that can. */
function containerFor(held: unknown, step: string): unknown[] | Record<string, unknown> {
  if (Array.isArray(held) || isJsonObject(held)) return held;
  return step === '0' ? [] : {};
}

function removeAt(container: unknown, steps: readonly string[]): unknown {
  const [step, ...rest] = steps;
  if (step === undefined) return null;
  const member = memberOf(container, step);
  if (member === undefined) return container;
  const held = containerFor(container, step);
  if (rest.length > 0) {
    const left = removeAt(member, rest);
    return left === member ? container : withMember(held, step, left);
  }
  if (Array.isArray(held)) return held.filter((_, index) => index !== Number(step));
  return Object.fromEntries(Object.entries(held).filter(([name]) => name !== step));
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
 * The absolute pointer of a data path. One that does not begin with "/" starts at the scope, the place of the item that
 * a template repeats; "" and "." mean the item itself.
 */
export function resolveDataPointer(path: string, scopePath = ''): string {
  if (path.startsWith('/')) return path;
  return path === '' || path === '.' ? scopePath || '/' : `${scopePath}/${path}`;
}

/** In literal texts "\${" stands for a "${" that is no placeholder. */
export function unescapeA2uiLiteralString(text: string): string {
  return text.replaceAll('\\${', '${');
}
