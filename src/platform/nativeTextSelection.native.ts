import type { TextInput } from 'react-native';

export function selectsTextByLongPress(): boolean {
  return true;
}

/** The app has no native module that starts a selection: the field sets its own. */
export async function beginNativeTextSelection(
  field: TextInput | null,
  _start: number,
  _end: number,
): Promise<boolean> {
  field?.focus();
  return false;
}
