/**
 * Provides the router with the files of src/app/, as the bundler would, and records which screens have been mounted.
 */
import { readdirSync } from 'node:fs';
import { join, sep } from 'node:path';
import { type ComponentType, useEffect } from 'react';

const APP_FOLDER = join(__dirname, '../../src/app');

const files = readdirSync(APP_FOLDER, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.tsx?$/.test(file))
  .map((file) => `./${file.replaceAll(sep, '/')}`)
  .sort();

/** Paths such as "./(app)/session/[id].tsx". */
export const screenFiles = files.filter((file) => !/\/(_layout|\+native-intent)\.tsx?$/.test(file));
export const mountedScreenFiles = new Set<string>();

const modules = new Map<string, object>();

function load(file: string): object {
  const exported: { default: ComponentType } = require(join(APP_FOLDER, file));
  if (!screenFiles.includes(file)) return exported;
  const Screen = exported.default;
  function NotedScreen(props: object) {
    useEffect(() => void mountedScreenFiles.add(file), []);
    return <Screen {...props} />;
  }
  return { ...exported, default: NotedScreen };
}

export const routeContext = Object.assign(
  (file: string) => {
    if (!modules.has(file)) modules.set(file, load(file));
    return modules.get(file);
  },
  { keys: () => files },
);
