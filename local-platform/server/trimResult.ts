/** Removes the parts of a machine's answer that a client doesn't need: fields by their path, and rows of a list. */

export type Trim = {
  /** Paths such as "skills[].instructions"; "[]" stands for every element of a list. */
  omit?: string[];
  /** Keeps only the rows of the list at `path` whose field `key` is one of `values`. */
  where?: { path: string; key: string; values: unknown[] };
};

const EACH = Symbol('each element');
type Step = string | typeof EACH;

/** Returns a copy: the machine's own record never changes. */
export function trimResult(result: unknown, { omit = [], where }: Trim): unknown {
  if ((omit.length === 0 && !where) || typeof result !== 'object' || result === null) return result;
  const copy: unknown = JSON.parse(JSON.stringify(result));
  // Filter the rows first, since `omit` may remove the field by which they are chosen.
  if (where) {
    for (const rows of valuesAt(copy, stepsOf(where.path))) {
      if (!Array.isArray(rows)) continue;
      const kept = rows.filter((row) => where.values.includes(property(row, where.key)));
      rows.splice(0, rows.length, ...kept);
    }
  }
  for (const path of omit) {
    const steps = stepsOf(path);
    const last = steps.pop();
    for (const owner of valuesAt(copy, steps)) {
      if (last === EACH && Array.isArray(owner)) owner.length = 0;
      else if (typeof last === 'string' && isRecord(owner)) delete owner[last];
    }
  }
  return copy;
}

function valuesAt(value: unknown, steps: Step[]): unknown[] {
  return steps.reduce<unknown[]>(
    (values, step) =>
      values.flatMap((each) => {
        if (step === EACH) return Array.isArray(each) ? each : [];
        return [property(each, step)];
      }),
    [value],
  );
}

function stepsOf(path: string): Step[] {
  return path.split('.').flatMap((segment): Step[] => {
    const [brackets = ''] = /(\[\])*$/.exec(segment) ?? [];
    const name = segment.slice(0, segment.length - brackets.length);
    const each: Step[] = Array.from({ length: brackets.length / 2 }, () => EACH);
    return name ? [name, ...each] : each;
  });
}

function property(value: unknown, name: string): unknown {
  return isRecord(value) && Object.hasOwn(value, name) ? value[name] : undefined;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
