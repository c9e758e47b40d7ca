/** Pseudo-random choices that depend only on their seed and their label, so that each row can be computed by itself. */
export class Chance {
  constructor(private readonly seed: string) {}

  /** A whole number from 0 up to, but not including, the limit. */
  number(label: string, limit: number): number {
    let hash = 0x811c9dc5;
    const text = `${this.seed}/${label}`;
    for (let index = 0; index < text.length; index += 1) {
      hash = Math.imul(hash ^ text.charCodeAt(index), 0x01000193);
    }
    // The last characters alone would hardly change the high bits.
    hash = Math.imul(hash ^ (hash >>> 15), 0x85ebca6b);
    return ((hash ^ (hash >>> 13)) >>> 0) % limit;
  }

  pick<T>(label: string, list: readonly [T, ...T[]]): T {
    return list[this.number(label, list.length)] ?? list[0];
  }
}
