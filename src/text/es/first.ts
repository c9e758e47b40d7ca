/*
 * Merges four Spanish tables into one flat object; on a duplicate top-level key the later spread
 * replaces the whole section.
 */
import type { first as english } from '../en/first';
import type { Translation } from '../textTable';
import { common } from './common';
import { errors } from './errors';
import { shell } from './shell';
import { signIn } from './signIn';

export const first: Translation<typeof english> = {
  ...common,
  ...errors,
  ...shell,
  ...signIn,
};
