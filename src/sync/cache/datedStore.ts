/** A named store of JSON records that carry the time they were saved. It never throws: a failure counts as a miss. */
import { z } from 'zod';
import { elapsedSince } from '@/utils/clock';
import { parseJson } from '@/utils/json';
import { quietStore } from './openStoreOnce';

const datedSchema = z.object({ savedAt: z.number() });

type Dated = z.infer<typeof datedSchema>;

type DatedStoreOptions<T extends Dated> = {
  id: string;
  schema: z.ZodType<T>;
  validForMs: number;
  /** The longest JSON text that is written; without it there is no limit. */
  maxLength?: number;
  /** What becomes of the stored record when its replacement is too long. */
  whenTooLong?: 'keep-old' | 'delete-old';
};

export function createDatedStore<T extends Dated>(options: DatedStoreOptions<T>) {
  const { id, schema, validForMs, maxLength = Number.POSITIVE_INFINITY, whenTooLong = 'keep-old' } = options;
  const withStore = quietStore(id);

  return {
    /**
     * A record that has expired or does not fit the schema is deleted when it is read. One of the future counts as expired,
     * but stays: this device's clock may be wrong for a moment only.
     */
    read(key: string, now = Date.now()): T | null {
      const text = withStore((store) => store.getString(key));
      if (text === undefined) return null;
      const { data: record } = schema.safeParse(parseJson(text));
      if (record && elapsedSince(record.savedAt, now) <= validForMs) return record;
      if (!record || record.savedAt <= now) withStore((store) => store.delete(key));
      return null;
    },
    write(key: string, record: T): void {
      withStore((store) => {
        const text = JSON.stringify(record);
        if (text.length <= maxLength) store.set(key, text);
        else if (whenTooLong === 'delete-old') store.delete(key);
      });
    },
    delete(key: string): void {
      withStore((store) => store.delete(key));
    },
    /** Keeps the `limit` newest records; one without a readable time counts as the oldest. */
    trim(limit: number): void {
      withStore((store) => {
        const keys = store.getAllKeys();
        if (keys.length <= limit) return;
        const savedAt = new Map(keys.map((key) => [key, savedAtOf(store.getString(key))]));
        const newestFirst = keys.sort((a, b) => (savedAt.get(b) ?? 0) - (savedAt.get(a) ?? 0));
        for (const key of newestFirst.slice(limit)) store.delete(key);
      });
    },
    keys(): string[] {
      return withStore((store) => store.getAllKeys()) ?? [];
    },
    clear(): void {
      withStore((store) => store.clearAll());
    },
  };
}

function savedAtOf(text = ''): number {
  return datedSchema.safeParse(parseJson(text)).data?.savedAt ?? 0;
}
