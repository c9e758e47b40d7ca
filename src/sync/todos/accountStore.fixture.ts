/** The account's key-value store in memory, in which other devices write between any two steps of this one. */
import type { KvItem, KvMutateResult, KvMutation } from '../api/apiKv';

export class AccountStore {
  private readonly entries = new Map<string, { value: string | null; version: number }>();
  /** What this device has sent: its reads, and each write as the number of its keys. */
  requests: string[] = [];
  /** Run once each, in the midst of this device's next request of that kind. */
  next: { get?: () => unknown; read?: () => unknown; write?: () => unknown; answer?: () => unknown } = {};

  /** Another device writes. Gives the change as it is pushed. */
  put(key: string, value: unknown) {
    const version = (this.entries.get(key)?.version ?? -1) + 1;
    const entry = { value: value === null ? null : JSON.stringify(value), version };
    this.entries.set(key, entry);
    return { key, ...entry };
  }

  value(key: string): unknown {
    return JSON.parse(this.entries.get(key)?.value ?? 'null');
  }

  readonly kvGet = async (key: string): Promise<KvItem | null> => {
    this.requests.push('read');
    await this.take('get');
    return this.items().find((item) => item.key === key) ?? null;
  };

  readonly kvList = async (): Promise<{ items: KvItem[] }> => {
    this.requests.push('list');
    const items = this.items();
    await this.take('read');
    return { items };
  };

  readonly kvMutate = async (mutations: readonly KvMutation[]): Promise<KvMutateResult> => {
    if (mutations.length === 0) return { success: true, results: [] };
    this.requests.push(`write ${mutations.length}`);
    await this.take('write');
    const errors = mutations.flatMap(({ key, version }) => {
      const item = this.items().find((other) => other.key === key);
      const current = item?.version ?? -1;
      return current === version
        ? []
        : [{ key, error: 'version-mismatch', version: current, value: item?.value }];
    });
    if (errors.length > 0) return { success: false, errors };
    const results = mutations.map(({ key, value }) => {
      const version = (this.entries.get(key)?.version ?? -1) + 1;
      this.entries.set(key, { value, version });
      return { key, version };
    });
    await this.take('answer');
    return { success: true, results };
  };

  private items(): KvItem[] {
    return [...this.entries].flatMap(([key, { value, version }]) =>
      value === null ? [] : [{ key, value, version }],
    );
  }

  private async take(step: keyof AccountStore['next']): Promise<void> {
    const run = this.next[step];
    delete this.next[step];
    await run?.();
  }
}
