import type { NavSheetKeysOptions } from './useNavSheetKeys';

export type { NavSheetKeysOptions };

/** Devices have gestures, and their screens of the stack take no touches that miss what is drawn in them. */
export function useNavSheetKeys(_options: NavSheetKeysOptions): void {}
