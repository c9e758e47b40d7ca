/** The account that the platform comes with; its password is made once and kept where only the user can read it. */
import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export function readyMadeAccount(folder: string): { email: string; password: string } {
  const file = join(folder, 'password');
  if (!existsSync(file)) writeFileSync(file, `${randomBytes(9).toString('base64url')}\n`, { mode: 0o600 });
  return { email: 'you@norvo.example', password: readFileSync(file, 'utf8').trim() };
}
