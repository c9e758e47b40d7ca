/*
 * Opens shared files from disk and keeps copies in the cache folder, so that their addresses can
 * be shown as they are.
 */
import { Directory, File, Paths } from 'expo-file-system';
import { randomUUID } from '@/utils/randomUUID';
import type { SharedFile } from './sharedFiles';

export type { SharedFile };

export async function openSharedFile(uri: string): Promise<SharedFile | null> {
  // `exists` is false for a folder.
  const file = new File(uri);
  // The content is read only when `base64()` is called.
  return file.exists ? { size: file.size ?? 0, base64: () => file.base64() } : null;
}

export function sharedFileAddress(uri: string): string {
  return uri;
}

export async function keepSharedFile(name: string, base64: string): Promise<string> {
  // A folder for each copy lets files of the same name coexist without renaming.
  const folder = new Directory(Paths.cache, 'shared', randomUUID());
  folder.create({ intermediates: true });
  const file = new File(folder, name);
  file.write(base64, { encoding: 'base64' });
  return file.uri;
}
