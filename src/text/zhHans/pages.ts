import type { pages as english } from '../en/pages';
import type { Translation } from '../textTable';
import { account } from './account';
import { connectors } from './connectors';
import { conversationPages } from './conversationPages';
import { files } from './files';
import { machines } from './machines';
import { modelSettings } from './modelSettings';
import { models } from './models';
import { plugins } from './plugins';
import { richContent } from './richContent';
import { settings } from './settings';
import { tasks } from './tasks';

export const pages: Translation<typeof english> = {
  ...account,
  ...connectors,
  ...conversationPages,
  ...files,
  ...machines,
  ...modelSettings,
  ...models,
  ...plugins,
  ...richContent,
  ...settings,
  ...tasks,
};
