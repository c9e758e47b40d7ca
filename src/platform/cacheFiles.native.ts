/** The implementation for phones: a directory in the app's cache, which the system may empty when space runs out. */
import { Directory, File, type FileHandle, FileMode, Paths } from 'expo-file-system';
import type { CacheDirectory, CacheFile } from './cacheFiles';

export type { CacheDirectory, CacheFile };

export function cacheFiles(name: string): CacheDirectory {
  const directory = new Directory(Paths.cache, name);
  return {
    file: (fileName) => cacheFile(directory, fileName),
    delete: async () => {
      if (directory.exists) directory.delete();
    },
  };
}

function cacheFile(directory: Directory, name: string): CacheFile {
  const file = new File(directory, name);
  /** Made anew for each use, since a file that was moved stands for its new place. */
  const next = () => new File(directory, `${name}.next`);

  const at = <T>(offset: number, act: (handle: FileHandle) => T): T => {
    // Android would create a missing file again, whose cached parts would then read as zeros.
    if (!file.exists) throw new Error(`No cached file ${file.uri}`);
    const handle = file.open(FileMode.ReadWrite);
    try {
      handle.offset = offset;
      return act(handle);
    } finally {
      handle.close();
    }
  };

  return {
    length: async () => (file.exists ? file.size : null),
    create: async () => file.create({ intermediates: true, overwrite: true }),
    delete: async () => {
      if (file.exists) file.delete();
    },
    readAt: async (offset, length) => at(offset, (handle) => handle.readBytes(length)),
    writeAt: async (offset, bytes) => at(offset, (handle) => handle.writeBytes(bytes)),
    base64: () => file.base64(),
    uri: async () => file.uri,
    // The system's move deletes the old file before it renames the new one, and the app may end in between.
    text: () => (file.exists ? file : next()).text(),
    replaceText: async (text) => {
      directory.create({ intermediates: true, idempotent: true });
      const written = next();
      written.write(text);
      written.moveSync(file, { overwrite: true });
    },
  };
}
