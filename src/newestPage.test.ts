/** Keeps the reader's place: whoever else needs a transcript loaded uses `useSessionTimeline` or `refreshTranscript`. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

/**
 * Matched against paths relative to this folder: three folders as a whole, and a single file by
 * its full path.
 */
const MAY_SHOW_THE_NEWEST_PAGE =
  /^(sync|components\/dev|components\/chat\/list)\/|^components\/conversation\/body\/useSessionBodyLifecycle\.ts$/;

test("only a conversation's list takes its reader to the newest page", () => {
  const modules = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture)\.tsx?$/.test(file));
  // This is a plain text search, so even a comment that mentions one of the names makes a module
  // count.
  const asking = modules.filter((file) =>
    /\b(onSessionVisible|loadLatestMessages|loadVisibleSessionMessages)\b/.test(
      readFileSync(join(__dirname, file), 'utf8'),
    ),
  );
  expect(asking.filter((file) => !MAY_SHOW_THE_NEWEST_PAGE.test(file))).toEqual([]);
  // If the functions were renamed, the search would find nothing and the check above would pass on
  // an empty list.
  expect(asking).toContain('components/chat/list/useChatScrollEngine.ts');
});
