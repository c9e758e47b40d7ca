/** The release notes that come with the app, and the last version that the user of this device has seen. */
import { z } from 'zod';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import notes from './changelog.json';

const LAST_VIEWED_KEY = 'changelog-last-viewed-version';

const ChangelogEntrySchema = z.object({
  version: z.number(),
  date: z.string(),
  summary: z.string().optional(),
  changes: z.array(z.string()),
});

const ChangelogSchema = z
  .object({ entries: z.array(ChangelogEntrySchema), latestVersion: z.number() })
  .catch({ entries: [], latestVersion: 0 });

export type ChangelogEntry = z.infer<typeof ChangelogEntrySchema>;

let changelog: z.infer<typeof ChangelogSchema> | null = null;

function readChangelog() {
  changelog ??= ChangelogSchema.parse(notes);
  return changelog;
}

export function getChangelogEntries(): readonly ChangelogEntry[] {
  return readChangelog().entries;
}

/** Returns 0 if there is none. */
export function getLatestVersion(): number {
  return readChangelog().latestVersion;
}

export function getLastViewedVersion(): number {
  return defaultKeyValueStore.getNumber(LAST_VIEWED_KEY) ?? 0;
}

export function setLastViewedVersion(version: number): void {
  try {
    defaultKeyValueStore.set(LAST_VIEWED_KEY, version);
  } catch {
    // If the store is full, the notes stay marked as new, which is no reason to hide them.
  }
}
