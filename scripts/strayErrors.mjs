/**
 * A test reporter for errors outside of tests, such as a rejection after a test's end. They fail a run in which every
 * test passed, so `npm test` repeats them beside its totals.
 */
import { writeFileSync } from 'node:fs';

export default class StrayErrors {
  onTestRunEnd(_modules, errors) {
    if (errors.length === 0) return;
    const texts = errors.map((error) => error.stack ?? `${error.name}: ${error.message}`);
    writeFileSync('dist/reports/strayErrors.txt', `${texts.join('\n\n')}\n`);
  }
}
