/** What only the other pages and what opens over them say. */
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

export const pages = {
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
