/** Stands in for `expo-asset`. As on Android, a file of the app must be copied before it can be read. */
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';

const copying = new Set<string>();

export const Asset = {
  fromModule(path: string) {
    const { File, Paths }: typeof import('expo-file-system') = require('expo-file-system');
    const asset = {
      uri: 'raw_resource',
      localUri: null as string | null,
      async downloadAsync() {
        if (copying.has(path)) throw new Error(`A second copy of ${path} would empty the first one`);
        copying.add(path);
        await new Promise((resolve) => setTimeout(resolve, 0));
        const copy = new File(Paths.cache, basename(path));
        copy.write(readFileSync(path, 'utf8'));
        copying.delete(path);
        asset.localUri = copy.uri;
      },
    };
    return asset;
  },
};
