/**
 * The React compiler leaves a component or hook that it can't compile as it is, without a word, and that one then
 * renders without memoization. This lists them. A function that is meant to be left alone says 'use no memo', and why.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transformSync } from '@babel/core';
import reactCompiler from 'babel-plugin-react-compiler';

const files = readdirSync('src', { recursive: true })
  .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture|d)\.tsx?$/.test(file))
  .map((file) => join('src', file));

let skips = 0;
for (const filename of files) {
  const source = readFileSync(filename, 'utf8');
  const hasJsx = filename.endsWith('.tsx');
  // The compiler only takes functions that hold JSX or call a hook.
  if (!hasJsx && !/\buse([A-Z\d]|\()/.test(source)) continue;
  try {
    transformSync(source, {
      filename,
      configFile: false,
      code: false,
      parserOpts: { plugins: hasJsx ? ['typescript', 'jsx'] : ['typescript'] },
      // At this threshold it throws for every skip that is not marked.
      plugins: [[reactCompiler, { panicThreshold: 'all_errors' }]],
    });
  } catch (error) {
    skips += 1;
    console.error(`— ${filename}\n${error.message}\n`);
  }
}
if (skips > 0) {
  console.error(
    `The React compiler skips a function in ${skips} files. Rewrite it, or mark it 'use no memo'.`,
  );
  process.exit(1);
}
