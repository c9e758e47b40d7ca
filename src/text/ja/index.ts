/*
 * Assembles the complete Japanese table by spreading the section objects into one flat object. The
 * combined English table is imported as a type only and gives the shape the result is checked
 * against.
 */
import type { en } from '../en';
import type { Translation } from '../textTable';
import { account } from './account';
import { chat } from './chat';
import { common } from './common';
import { composer } from './composer';
import { connectors } from './connectors';
import { conversations } from './conversations';
import { errors } from './errors';
import { files } from './files';
import { live } from './live';
import { machines } from './machines';
import { mixed } from './mixed';
import { modelSettings } from './modelSettings';
import { models } from './models';
import { personas } from './personas';
import { plugins } from './plugins';
import { richContent } from './richContent';
import { settings } from './settings';
import { shell } from './shell';
import { signIn } from './signIn';
import { tasks } from './tasks';
import { tools } from './tools';

/**
 * The spread is shallow: if two sections shared a top-level key, the later one would replace the
 * earlier group whole, not merge with it. Keep top-level keys unique across sections, and spread
 * any new section here so its strings become reachable.
 */
export const ja: Translation<typeof en> = {
  ...account,
  ...chat,
  ...common,
  ...composer,
  ...connectors,
  ...conversations,
  ...errors,
  ...files,
  ...live,
  ...machines,
  ...mixed,
  ...modelSettings,
  ...models,
  ...personas,
  ...plugins,
  ...richContent,
  ...settings,
  ...shell,
  ...signIn,
  ...tasks,
  ...tools,
};
