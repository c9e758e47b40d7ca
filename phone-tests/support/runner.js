/**
 * Jest's own runner, which first compiles the app into Jest's cache, on every core. Jest would otherwise compile a
 * module when the app first imports it, and stall the app and its platform until their own deadlines have passed.
 */
const { once } = require('node:events');
const { readdirSync } = require('node:fs');
const { availableParallelism } = require('node:os');
const path = require('node:path');
const { Worker } = require('node:worker_threads');
const { default: TestRunner } = require('jest-runner');
const writeLargeTexts = require('../../scripts/largeTexts');

const APP_FOLDER = path.join(__dirname, '../../src');

function compileApp(configs) {
  const files = readdirSync(APP_FOLDER, { recursive: true })
    .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture|d)\.tsx?$/.test(file))
    .map((file) => path.join(APP_FOLDER, file));
  const threads = availableParallelism();
  return Promise.all(
    Array.from({ length: threads }, (_, thread) => {
      const workerData = { configs, files: files.filter((_, at) => at % threads === thread) };
      return once(new Worker(path.join(__dirname, 'compileFiles.js'), { workerData }), 'exit');
    }),
  );
}

module.exports = class extends TestRunner {
  async runTests(tests, ...rest) {
    writeLargeTexts();
    await compileApp([...new Set(tests.map(({ context }) => context.config))]);
    return super.runTests(tests, ...rest);
  }
};
