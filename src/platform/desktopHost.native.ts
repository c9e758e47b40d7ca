/** Phones never run inside the desktop host shell. */
export function insideDesktopHost(): boolean {
  return false;
}

export async function invokeDesktopHost<T = unknown>(
  _command: string,
  _args?: Record<string, unknown>,
): Promise<T> {
  throw new Error('not tauri');
}

export function listenDesktopHost<T = unknown>(_event: string, _handler: (payload: T) => void): () => void {
  return () => {};
}
