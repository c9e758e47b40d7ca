import type { home as english } from '../en/home';
import type { Translation } from '../textTable';
import { chat } from './chat';
import { composer } from './composer';
import { conversations } from './conversations';
import { live } from './live';
import { mixed } from './mixed';
import { personas } from './personas';
import { tools } from './tools';

export const home: Translation<typeof english> = {
  ...chat,
  ...composer,
  ...conversations,
  ...live,
  ...mixed,
  ...personas,
  ...tools,
};
