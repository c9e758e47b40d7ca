import type { NavSheetKeysOptions } from './useNavSheetKeys';

export type { NavSheetKeysOptions };

/** Phones and tablets use gestures. */
export function useNavSheetKeys(_options: NavSheetKeysOptions): void {}
