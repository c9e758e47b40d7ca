/** The English texts: the base that every other language falls back to. */
import { enAccount } from './account';
import { enAssorted } from './assorted';
import { enConversation } from './conversation';
import { enInbox } from './inbox';
import { enPersonas } from './personas';
import { enServices } from './services';
import { enSessions } from './sessions';
import { enSettings } from './settings';
import { enThreads } from './threads';
import { enTools } from './tools';

export const en = {
  ...enInbox,
  ...enSettings,
  ...enTools,
  ...enAccount,
  ...enThreads,
  ...enConversation,
  ...enServices,
  ...enSessions,
  ...enPersonas,
  ...enAssorted,
};
