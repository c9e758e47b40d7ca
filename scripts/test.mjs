/** `npm test`: runs every check of the project to its end, and prints a line for each at the end. */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { ensureChromium } from './chromium.mjs';
import { ensurePackages } from './packages.mjs';
import { buildWeb } from './webBuild.mjs';
import { ensureWebKit } from './webKit.mjs';

const REPORTS = 'dist/reports';

/**
 * True only for exit code 0: a command that couldn't start or was killed has the status null. With
 * `--no-install`, npx fails on a missing tool instead of downloading it.
 */
const run = (command, ...args) =>
  spawnSync('npx', ['--no-install', command, ...args], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  }).status === 0;

const runScript = (file) => spawnSync(process.execPath, [file], { stdio: 'inherit' }).status === 0;

/** The file that `strayErrors.mjs` writes. */
const STRAY_ERRORS = `${REPORTS}/strayErrors.txt`;

/**
 * Totals over all test runs that left a report. Checks without tests don't count here.
 */
const counts = { passed: 0, failed: 0 };

const VITEST = [
  'vitest',
  'run',
  '--reporter=default',
  '--reporter=json',
  '--reporter=./scripts/strayErrors.mjs',
];
const JEST = ['jest', '--config=phone-tests/jest.config.js', '--json'];

/** Both runners write the same format of report. */
function runTests(name, command = [...VITEST, '--project', name]) {
  // Files of an earlier run must go first, or a runner that crashes would be reported with old
  // results.
  const report = `${REPORTS}/${name}.json`;
  rmSync(report, { force: true });
  rmSync(STRAY_ERRORS, { force: true });
  const passed = run(...command, `--outputFile=${report}`);
  if (!existsSync(report)) return { passed: false, detail: 'did not run' };
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'));
  counts.passed += numPassedTests;
  counts.failed += numFailedTests;
  const stray = existsSync(STRAY_ERRORS)
    ? `, and errors outside of tests:\n${readFileSync(STRAY_ERRORS, 'utf8')}`
    : '';
  // A run without any passed test fails. The exit code matters too: with a stray error, it can
  // report a failure although the report counts 0 failed tests.
  return {
    passed: passed && numPassedTests > 0,
    detail: `${numPassedTests} passed, ${numFailedTests} failed${stray}`,
  };
}

/** They run in another order each time, except in CI, where no landing should depend on chance. */
function runUnitTests() {
  // The seed appears in the result, so an order that failed by chance can be run again.
  const seed = process.env.CI ? 101 : Date.now();
  const inOrder = ['--project=unit', `--sequence.seed=${seed}`];
  const { passed, detail } = runTests('unit', [...VITEST, ...inOrder]);
  const repeat = passed ? '' : ` (a file's order is repeated by: npx vitest run ${inOrder.join(' ')} FILE)`;
  return { passed, detail: `in the order of seed ${seed}${repeat}: ${detail}` };
}

/**
 * Each check returns `passed`, and optionally a `detail` and a `mark` that replaces ✓ or ✗. They
 * run one after the other.
 */
const checks = [
  ['Format and lint', () => ({ passed: run('biome', 'check', '--error-on-warnings', '.') })],
  ['Types', () => ({ passed: run('tsc', '--noEmit') })],
  ['React compiler', () => ({ passed: runScript('scripts/compilerSkips.mjs') })],
  ['Unit tests', runUnitTests],
  [
    'Browser tests',
    async () => {
      process.env.NORVO_CHROMIUM = ensureChromium();
      await buildWeb();
      return runTests('browser');
    },
  ],
  ['Phone walk', () => runTests('phones', JEST)],
  [
    'WebKit walk',
    async () => {
      // A reason means that WebKit can't be used here. The check then counts as passed, but its
      // line shows the dash and the reason.
      const reasonToSkip = ensureWebKit();
      if (reasonToSkip) return { passed: true, mark: '–', detail: `skipped, ${reasonToSkip}` };
      await buildWeb();
      return runTests('webkit');
    },
  ],
];

try {
  ensurePackages();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
mkdirSync(REPORTS, { recursive: true });

const lines = [];
let allPassed = true;
for (const [name, check] of checks) {
  console.log(`\n— ${name}`);
  const startedAt = Date.now();
  let result;
  // A check that throws, for instance because the build failed, becomes a failed line, and the
  // remaining checks still run.
  try {
    result = await check();
  } catch (error) {
    result = { passed: false, detail: error.message };
  }
  // Once false, this stays false. The check has already run by then, so nothing is skipped.
  allPassed &&= result.passed;
  const seconds = ((Date.now() - startedAt) / 1000).toFixed(1);
  lines.push(
    `${result.mark ?? (result.passed ? '✓' : '✗')} ${name} (${seconds} s)${result.detail ? `: ${result.detail}` : ''}`,
  );
}
console.log(`\n${lines.join('\n')}\n\n${counts.passed} passed, ${counts.failed} failed`);
process.exit(allPassed ? 0 : 1);
