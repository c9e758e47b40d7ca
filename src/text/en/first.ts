/** What the screens before and during the sign-in say. */
import { common } from './common';
import { errors } from './errors';
import { shell } from './shell';
import { signIn } from './signIn';

export const first = {
  ...common,
  ...errors,
  ...shell,
  ...signIn,
};
