/** The state of the in-app tests, of which there is one run at a time. */
import type { CaseResult, SuiteResult } from './tests/testRunner';

export type TestRunState = { running: boolean; results: readonly SuiteResult[] };

export type TestRunAction =
  | { type: 'allStarted' }
  | { type: 'suiteStarted' }
  /** `results` is empty if nothing could run. */
  | { type: 'ended'; results: readonly SuiteResult[] };

export const NO_TEST_RUN: TestRunState = { running: false, results: [] };

export function testRunReducer(state: TestRunState, action: TestRunAction): TestRunState {
  switch (action.type) {
    case 'allStarted':
      return { running: true, results: [] };
    case 'suiteStarted':
      return { ...state, running: true };
    case 'ended': {
      const isNew = (name: string) => action.results.some((result) => result.name === name);
      const kept = state.results.filter(({ name }) => !isNew(name));
      return { running: false, results: [...kept, ...action.results] };
    }
  }
}

export function testTotals(tests: readonly CaseResult[]) {
  const passed = tests.filter((test) => test.passed).length;
  return { total: tests.length, passed, failed: tests.length - passed };
}
