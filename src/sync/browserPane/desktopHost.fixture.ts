/**
 * A desktop host that records its commands and answers as the test says. Put it in the module's place with
 * `vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule)`.
 */
import { vi } from 'vitest';

type Answer = (command: string, params: Readonly<Record<string, unknown>>) => unknown;

const NO_ANSWER: Answer = () => null;

export const desktopHost = {
  isThere: true,
  /** The commands that it got, without those that only write its log. */
  commands: [] as [command: string, params: unknown][],
  answer: NO_ANSWER,

  reset(): void {
    Object.assign(desktopHost, { isThere: true, commands: [], answer: NO_ANSWER });
  },

  /** The commands since the last call. */
  take(): [command: string, params: unknown][] {
    return desktopHost.commands.splice(0);
  },
};

export const desktopHostModule = {
  insideDesktopHost: () => desktopHost.isThere,
  async invokeDesktopHost(command: string, args: { params?: Record<string, unknown> } = {}) {
    if (!desktopHost.isThere) throw new Error('not tauri');
    if (command === 'frontend_log') return null;
    const params = args.params ?? args;
    desktopHost.commands.push([command, params]);
    return desktopHost.answer(command, params as Record<string, unknown>);
  },
};

/** The storage that windows share, with what is in it. */
export function stubWindowStorage(texts: Record<string, string> = {}): Map<string, string> {
  const kept = new Map(Object.entries(texts));
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => void kept.set(key, text),
    removeItem: (key: string) => void kept.delete(key),
  });
  return kept;
}
