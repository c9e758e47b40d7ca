import type { NavSheetKeysOptions } from './useNavSheetKeys';

export type { NavSheetKeysOptions };

/** Phones use gestures, and a screen of their stack lets touches through where it draws nothing. */
export function useNavSheetKeys(_options: NavSheetKeysOptions): void {}
