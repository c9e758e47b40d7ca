/** The system's move deletes the old file before it renames the new one. */
import { expect, jest, test } from '@jest/globals';
import { cacheFiles } from '@/platform/cacheFiles';

const mockDisk = new Map<string, string>();
jest.mock('expo-file-system', () => ({
  Paths: { cache: 'cache' },
  Directory: class {
    create() {}
  },
  File: class {
    name: string;
    constructor(_directory: object, fileName: string) {
      this.name = fileName;
    }
    get exists() {
      return mockDisk.has(this.name);
    }
    write(text: string) {
      mockDisk.set(this.name, text);
    }
    async text() {
      return mockDisk.get(this.name);
    }
    /**
     * Stops between the two steps of the move: the target is deleted, and nothing has been renamed
     * to it yet.
     */
    moveSync(to: { name: string }) {
      mockDisk.delete(to.name);
      throw new Error('The app ends');
    }
  },
}));

test('a text that is replaced while the app ends is there all the same', async () => {
  mockDisk.set('index.json', 'old');
  const index = cacheFiles('files').file('index.json');
  await expect(index.replaceText('new')).rejects.toThrow('ends');
  // `index.json` is gone from the disk by now, so reading has to find the new text under the name
  // it had before the move.
  expect(await index.text()).toBe('new');
});
