/** One thread of `runner.js`. */
const { workerData } = require('node:worker_threads');
const { createScriptTransformer } = require('@jest/transform');

/** As Jest passes them for a CommonJS module. With other options, the tests would not find the result in the cache. */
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
