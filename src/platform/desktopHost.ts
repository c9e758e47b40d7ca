/** The bridge to the desktop host shell: named commands and events. Outside the shell every command fails. */
import { Channel, convertFileSrc, isTauri as insideShell, invoke } from '@tauri-apps/api/core';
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

/** The address under which the host's window serves what a command has opened. */
export function desktopHostUrl(token: string, scheme: string): string {
  return convertFileSrc(token, scheme);
}

/** Runs a command that reports its progress: the handler receives each event in order. */
export async function streamDesktopHost(
  command: string,
  args: Record<string, unknown>,
  onEvent: (event: unknown) => void,
): Promise<unknown> {
  if (!insideDesktopHost()) throw new Error('not tauri');
  return invoke(command, { ...args, onEvent: new Channel(onEvent) });
}

/**
 * Resolves, once the host has confirmed the listener, to the function that removes it. From then on no event is missed.
 */
export async function subscribeDesktopHost<T = unknown>(
  event: string,
  handler: (payload: T) => void,
): Promise<() => void> {
  if (!insideDesktopHost()) throw new Error('not tauri');
  return listen<T>(event, ({ payload }) => handler(payload));
}

/** Returns the function that removes the listener, which may be called before the host has confirmed the listener. */
export function listenDesktopHost<T = unknown>(event: string, handler: (payload: T) => void): () => void {
  if (!insideDesktopHost()) return () => {};
  let ended = false;
  const registered = subscribeDesktopHost<T>(event, (payload) => {
    if (!ended) handler(payload);
  });
  // A host that refuses the listener never calls it, so there is nothing to remove.
  registered.catch(() => {});
  return () => {
    ended = true;
    registered.then((stop) => stop()).catch(() => {});
  };
}
