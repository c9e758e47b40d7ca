import { openWithOs } from '@/platform/openWithOs';

/** Opens a web address outside the app, in the system's browser. Anything else (a file, a program) is refused. */
export async function openExternalUrl(url: string): Promise<void> {
  if (!/^https?:\/\//i.test(url)) throw new Error(`Not a web address: ${url}`);
  await openWithOs(url);
}
