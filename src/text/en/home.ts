/** What the home says, with the conversation that it shows. */
import { chat } from './chat';
import { composer } from './composer';
import { conversations } from './conversations';
import { live } from './live';
import { mixed } from './mixed';
import { personas } from './personas';
import { tools } from './tools';

export const home = {
  ...chat,
  ...composer,
  ...conversations,
  ...live,
  ...mixed,
  ...personas,
  ...tools,
};
