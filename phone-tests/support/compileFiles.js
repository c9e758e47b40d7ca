/** A worker thread of `runner.js`. */
const { workerData } = require('node:worker_threads');
const { createScriptTransformer } = require('@jest/transform');

/**
 * The options that Jest passes for a CommonJS module. With others, the tests would not find the result in the cache.
 */
const OPTIONS = {
  supportsDynamicImport: false,
  supportsExportNamespaceFrom: false,
  supportsStaticESM: false,
  supportsTopLevelAwait: false,
};

async function main() {
  for (const config of workerData.configs) {
    const transformer = await createScriptTransformer(config);
    for (const file of workerData.files) transformer.transform(file, OPTIONS);
  }
}

void main();
