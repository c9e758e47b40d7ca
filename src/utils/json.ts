/** Looks at JSON from outside without a schema and without throwing. For schemas see `lenient.ts`. */

/** Undefined, which no JSON text can mean, when the text is missing or is not JSON. */
export function parseJson(text: string | null | undefined): unknown {
  if (!text) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export function isJsonObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Anything but an object counts as an object without fields. */
export function asJsonObject(value: unknown): Record<string, unknown> {
  return isJsonObject(value) ? value : {};
}

/** Anything but a text counts as the empty one. */
export function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

/** For a message that names a value from outside. An object's own `toString` could fail. */
export function asText(value: unknown): string {
  return typeof value === 'object' && value !== null ? jsonStart(value, 100) : String(value);
}

/**
 * The result of `JSON.stringify`, cut somewhere after `maxChars` if it is longer. It works for values of any depth and
 * size, for which `stringify` runs out of stack or fills the memory with indentation.
 */
export function jsonStart(value: unknown, maxChars: number, indent = ''): string {
  const parts: string[] = [];
  let left = maxChars;
  const add = (part: string) => {
    parts.push(part);
    left -= part.length;
  };
  const write = (item: unknown, lineStart: string) => {
    if (typeof item !== 'object' || item === null) {
      // Escaping a text of megabytes takes longer than a frame.
      const shown = typeof item === 'string' ? item.slice(0, Math.max(0, left + 1)) : item;
      return add(JSON.stringify(shown) ?? 'null');
    }
    const isList = Array.isArray(item);
    const inner = lineStart + indent;
    let separator = '';
    add(isList ? '[' : '{');
    for (const [key, member] of isList ? item.entries() : Object.entries(item)) {
      if (left < 0) return;
      if (!isList && member === undefined) continue;
      add(separator + inner + (isList ? '' : JSON.stringify(key) + (indent ? ': ' : ':')));
      separator = ',';
      write(member, inner);
    }
    add((separator && lineStart) + (isList ? ']' : '}'));
  };
  write(value, indent && '\n');
  return parts.join('');
}
