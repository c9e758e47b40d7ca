export function selectsTextByLongPress(): boolean {
  return true;
}

/** The app has no native module that starts a selection: the field sets its own. */
export async function beginNativeTextSelection(
  _field: unknown,
  _start: number,
  _end: number,
): Promise<boolean> {
  return false;
}
