/** What the home says, with the conversation that it shows. */
import { chat } from './chat';
import { composer } from './composer';
import { conversations } from './conversations';
import { mixed } from './mixed';
import { personas } from './personas';
import { tools } from './tools';

export const home = {
  ...chat,
  ...composer,
  ...conversations,
  ...mixed,
  ...personas,
  ...tools,
};
