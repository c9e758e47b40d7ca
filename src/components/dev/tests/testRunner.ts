/**
 * A test runner within the app, which uses the device's own services. A suite file registers its suites when
 * it loads.
 */
import { encodeHex } from '@/encryption/hex';
import { failureText } from '@/utils/errorText';
import { asText } from '@/utils/json';
import { plainDataEqual } from '@/utils/plainDataEqual';

export type CaseResult = {
  name: string;
  passed: boolean;
  /** In milliseconds. */
  duration: number;
  /** Only set if the case has failed. */
  error?: { message: string; stack?: string };
};

export type SuiteResult = { name: string; tests: readonly CaseResult[] };

type TestCase = { name: string; run: () => Promise<void> };

const suites = new Map<string, readonly TestCase[]>();
let declared: TestCase[] | null = null;

/** A suite that registers again, for example after a hot reload, replaces the previous one. */
export function describe(name: string, body: () => void): void {
  const cases: TestCase[] = [];
  declared = cases;
  try {
    body();
  } finally {
    declared = null;
  }
  suites.set(name, cases);
}

export function it(name: string, run: () => Promise<void>): void {
  if (!declared) throw new Error(`The case "${name}" belongs to no suite`);
  declared.push({ name, run });
}

const contentOf = (value: unknown) => (value instanceof Uint8Array ? [...value] : value);
const isSame = (a: unknown, b: unknown) => plainDataEqual(contentOf(a), contentOf(b));

/** Compares plain values, arrays, records and byte arrays by content, but doesn't look into a `Map` or a `Set`. */
export function expect(actual: unknown) {
  const check = (holds: boolean, relation: string, expected: unknown) => {
    if (!holds) throw new Error(`Expected ${valueText(actual)} ${relation} ${valueText(expected)}`);
  };
  return {
    toBe: (expected: unknown) => check(Object.is(actual, expected), 'to be', expected),
    toEqual: (expected: unknown) => check(isSame(actual, expected), 'to equal', expected),
    not: {
      toEqual: (expected: unknown) => check(!isSame(actual, expected), 'not to equal', expected),
    },
  };
}

/** Cases run one after another, so that their durations are meaningful. */
export const testRunner = {
  /** Returns the names in the order of registration. */
  getSuites: (): string[] => [...suites.keys()],

  async runAll(): Promise<SuiteResult[]> {
    const results: SuiteResult[] = [];
    for (const [name, cases] of suites) results.push(await runCases(name, cases));
    return results;
  },

  /** Returns null if there is no such suite. */
  async runSuite(name: string): Promise<SuiteResult | null> {
    const cases = suites.get(name);
    return cases ? runCases(name, cases) : null;
  },
};

async function runCases(name: string, cases: readonly TestCase[]): Promise<SuiteResult> {
  const tests: CaseResult[] = [];
  for (const testCase of cases) tests.push(await runCase(testCase));
  return { name, tests };
}

async function runCase({ name, run }: TestCase): Promise<CaseResult> {
  const start = performance.now();
  const duration = () => Math.round(performance.now() - start);
  try {
    await run();
    return { name, passed: true, duration: duration() };
  } catch (error) {
    const stack = error instanceof Error ? error.stack : undefined;
    return { name, passed: false, duration: duration(), error: { message: failureText(error), stack } };
  }
}

function valueText(value: unknown): string {
  return value instanceof Uint8Array ? encodeHex(value) : asText(value);
}
