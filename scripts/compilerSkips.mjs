/**
 * The React compiler silently skips a component or hook that it can't compile, which then renders without memoization.
 * This script lists them. A function that is meant to be skipped contains 'use no memo' and a reason.
 */
import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { transformSync } from '@babel/core';
import reactCompiler from 'babel-plugin-react-compiler';

const files = readdirSync('src', { recursive: true })
  .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture|d)\.tsx?$/.test(file))
  .map((file) => join('src', file));

// Remembers the files that passed, until they change.
const PASSED_FILE = 'node_modules/.cache/compilerSkips.json';
const compilerVersion = createRequire(import.meta.url)('babel-plugin-react-compiler/package.json').version;
const passedBefore = new Set(readPassed());
const passed = [];

let skips = 0;
for (const filename of files) {
  const source = readFileSync(filename, 'utf8');
  const hasJsx = filename.endsWith('.tsx');
  // The compiler only handles functions that contain JSX or call a hook.
  if (!hasJsx && !/\buse([A-Z\d]|\()/.test(source)) continue;
  const fingerprint = createHash('sha1')
    .update(`${compilerVersion}\n${filename}\n${source}`)
    .digest('base64');
  if (passedBefore.has(fingerprint)) {
    passed.push(fingerprint);
    continue;
  }
  try {
    transformSync(source, {
      filename,
      configFile: false,
      code: false,
      parserOpts: { plugins: hasJsx ? ['typescript', 'jsx'] : ['typescript'] },
      // With this threshold, it throws for every skip that is not marked.
      plugins: [[reactCompiler, { panicThreshold: 'all_errors' }]],
    });
    passed.push(fingerprint);
  } catch (error) {
    skips += 1;
    console.error(`— ${filename}\n${error.message}\n`);
  }
}
writePassed(passed);
if (skips > 0) {
  console.error(
    `The React compiler skips a function in ${skips} files. Rewrite it, or mark it 'use no memo'.`,
  );
  process.exit(1);
}

function readPassed() {
  try {
    return JSON.parse(readFileSync(PASSED_FILE, 'utf8'));
  } catch {
    return [];
  }
}

function writePassed(fingerprints) {
  mkdirSync(dirname(PASSED_FILE), { recursive: true });
  // Several checks may run at once.
  const draft = `${PASSED_FILE}.${process.pid}`;
  writeFileSync(draft, JSON.stringify(fingerprints));
  renameSync(draft, PASSED_FILE);
}
