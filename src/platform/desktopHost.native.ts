/** Phones never run inside the desktop host shell. */
export function insideDesktopHost(): boolean {
  return false;
}

/**
 * Being async, it rejects instead of throwing at the call, so a `catch` on the promise is enough.
 */
export async function invokeDesktopHost<T = unknown>(
  _command: string,
  _args?: Record<string, unknown>,
): Promise<T> {
  throw new Error('not tauri');
}

/**
 * Not async, so this one throws at the call itself.
 */
export function desktopHostUrl(_token: string, _scheme: string): string {
  throw new Error('not tauri');
}

export async function streamDesktopHost(
  _command: string,
  _args: Record<string, unknown>,
  _onEvent: (event: unknown) => void,
): Promise<unknown> {
  throw new Error('not tauri');
}

export async function subscribeDesktopHost<T = unknown>(
  _event: string,
  _handler: (payload: T) => void,
): Promise<() => void> {
  throw new Error('not tauri');
}

/**
 * Unlike `subscribeDesktopHost` it doesn't fail, so callers can listen and stop without asking for
 * the platform first.
 */
export function listenDesktopHost<T = unknown>(_event: string, _handler: (payload: T) => void): () => void {
  return () => {};
}
