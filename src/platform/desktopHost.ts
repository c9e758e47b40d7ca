/** The bridge to the desktop host shell: named commands and events. Outside the shell every command fails. */
import { isTauri as insideShell, invoke } from '@tauri-apps/api/core';
import { listen } from '@tauri-apps/api/event';

export function insideDesktopHost(): boolean {
  return typeof window !== 'undefined' && insideShell();
}

export async function invokeDesktopHost<T = unknown>(
  command: string,
  args?: Record<string, unknown>,
): Promise<T> {
  if (!insideDesktopHost()) throw new Error('not tauri');
  return invoke<T>(command, args);
}

/** Ends with the returned function, also when that is called before the host has confirmed the listener. */
export function listenDesktopHost<T = unknown>(event: string, handler: (payload: T) => void): () => void {
  if (!insideDesktopHost()) return () => {};
  let ended = false;
  const registered = listen<T>(event, ({ payload }) => {
    if (!ended) handler(payload);
  });
  // A host that refuses the listener never calls it: there is nothing to end then.
  registered.catch(() => {});
  return () => {
    ended = true;
    registered.then((stop) => stop()).catch(() => {});
  };
}
