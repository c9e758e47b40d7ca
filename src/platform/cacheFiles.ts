/**
 * Directories of cached files that are read and written at any place. Browsers keep them in their private file
 * system; where that is missing (old browsers, pages served over plain HTTP) no file exists and none can be made.
 * Node keeps them in memory.
 */
import { encodeBase64 } from '@/encryption/base64';
import { AsyncLock } from '@/utils/AsyncLock';
import { fileAddress } from './fileAddress';

export type CacheFile = {
  /** Null when the file doesn't exist: the system may delete it at any time. */
  length(): Promise<number | null>;
  /** Creates an empty file, which replaces an existing one. Its directory is created if necessary. */
  create(): Promise<void>;
  delete(): Promise<void>;
  /**
   * Resolves to fewer bytes at the file's end. Rejects, like the other reads and `writeAt`, when the file doesn't
   * exist.
   */
  readAt(offset: number, length: number): Promise<Uint8Array<ArrayBuffer>>;
  /** Beyond the end, zeros fill the gap. */
  writeAt(offset: number, bytes: Uint8Array<ArrayBuffer>): Promise<void>;
  base64(): Promise<string>;
  /** An address under which the app can show the file. */
  uri(): Promise<string>;
  text(): Promise<string>;
  /** The whole text or none of it is written, also when the app ends half-way. */
  replaceText(text: string): Promise<void>;
};

export type CacheDirectory = {
  file(name: string): CacheFile;
  /** Deletes the directory with everything in it. */
  delete(): Promise<void>;
};

/** The operations that each kind of storage implements. */
type FileStore = {
  read(name: string): Promise<File | null>;
  /** Creates the file and its directory if necessary. */
  replace(name: string, text: string): Promise<void>;
  writeAt(name: string, offset: number, bytes: Uint8Array<ArrayBuffer>): Promise<void>;
  delete(name: string): Promise<void>;
  deleteAll(): Promise<void>;
};

export function cacheFiles(directory: string): CacheDirectory {
  const store = openStore(directory);
  const addresses = new Map<string, { file: File; uri: Promise<string> }>();

  const read = async (name: string) => {
    const file = await store.read(name);
    if (!file) throw new Error(`No cached file ${directory}/${name}`);
    return file;
  };
  const readBytes = async (part: Blob) => new Uint8Array(await part.arrayBuffer());

  const forgetAddress = (name: string) => {
    const known = addresses.get(name);
    void known?.uri.then(URL.revokeObjectURL);
    addresses.delete(name);
  };
  /** Reuses one address while the file is unchanged, since each keeps the file in memory until the page closes. */
  const addressOf = (name: string, file: File) => {
    const known = addresses.get(name);
    if (known?.file.lastModified === file.lastModified && known.file.size === file.size) return known.uri;
    forgetAddress(name);
    const uri = fileAddress(file);
    addresses.set(name, { file, uri });
    return uri;
  };

  return {
    file: (name) => ({
      length: async () => (await store.read(name))?.size ?? null,
      create: () => store.replace(name, ''),
      delete: () => {
        forgetAddress(name);
        return store.delete(name);
      },
      readAt: async (offset, length) => readBytes((await read(name)).slice(offset, offset + length)),
      writeAt: (offset, bytes) => store.writeAt(name, offset, bytes),
      base64: async () => encodeBase64(await readBytes(await read(name))),
      uri: async () => addressOf(name, await read(name)),
      text: async () => (await read(name)).text(),
      replaceText: (text) => store.replace(name, text),
    }),
    delete: () => {
      for (const name of [...addresses.keys()]) forgetAddress(name);
      return store.deleteAll();
    },
  };
}

function openStore(directory: string): FileStore {
  if (typeof window === 'undefined') return createMemoryStore();
  const isPrivateStoreWritable =
    typeof FileSystemFileHandle === 'function' && 'createWritable' in FileSystemFileHandle.prototype;
  return isPrivateStoreWritable ? createPrivateStore(directory) : missingStore;
}

function createPrivateStore(directory: string): FileStore {
  // Each write changes a copy that then replaces the file, so of two at once one would be lost.
  const writes = new AsyncLock();

  const open = async (create = false) =>
    (await navigator.storage.getDirectory()).getDirectoryHandle(directory, { create });

  const write = (file: FileSystemFileHandle, data: FileSystemWriteChunkType, keepExistingData: boolean) =>
    writes.inLock(async () => {
      const stream = await file.createWritable({ keepExistingData });
      await stream.write(data);
      await stream.close();
    });

  return {
    read: async (name) => {
      try {
        return await (await (await open()).getFileHandle(name)).getFile();
      } catch {
        // A private window may refuse the whole store: what can't be opened is not there.
        return null;
      }
    },
    replace: async (name, text) => {
      const file = await (await open(true)).getFileHandle(name, { create: true });
      await write(file, text, false);
    },
    writeAt: async (name, position, data) => {
      const file = await (await open()).getFileHandle(name);
      await write(file, { type: 'write', position, data }, true);
    },
    delete: (name) => ignoreMissing(async () => (await open()).removeEntry(name)),
    deleteAll: () =>
      ignoreMissing(async () =>
        (await navigator.storage.getDirectory()).removeEntry(directory, { recursive: true }),
      ),
  };
}

async function ignoreMissing(remove: () => Promise<void>): Promise<void> {
  try {
    await remove();
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'NotFoundError')) throw error;
  }
}

function createMemoryStore(): FileStore {
  const files = new Map<string, File>();
  return {
    read: async (name) => files.get(name) ?? null,
    replace: async (name, text) => {
      files.set(name, new File([text], name));
    },
    writeAt: async (name, offset, bytes) => {
      const file = files.get(name);
      if (!file) throw new Error(`No file ${name}`);
      const gap = new Uint8Array(Math.max(0, offset - file.size));
      const rest = file.slice(offset + bytes.length);
      files.set(name, new File([file.slice(0, offset), gap, bytes, rest], name));
    },
    delete: async (name) => {
      files.delete(name);
    },
    deleteAll: async () => files.clear(),
  };
}

const refuse = () => Promise.reject(new Error('This browser keeps no private files'));

const missingStore: FileStore = {
  read: async () => null,
  replace: refuse,
  writeAt: refuse,
  delete: async () => {},
  deleteAll: async () => {},
};
