/** The addresses of personas and their conversations. */

export function wobbaHomeHref({ id, isDefault }: { id: string; isDefault: boolean }): string {
  return isDefault ? '/' : `/wobba/${id}`;
}

export function wobbaThreadHref(wobbaId: string, threadId: string): string {
  return `/wobba/${wobbaId}/thread/${threadId}`;
}

/** A conversation's own page. */
export function sessionHref(sessionId: string, machineId?: string | null): string {
  return `/session/${sessionId}${machineId ? `?machineId=${encodeURIComponent(machineId)}` : ''}`;
}

export function isWobbaThreadRoute(path: string | null | undefined): boolean {
  return /^\/wobba\/[^/]+\/thread\/[^/]+\/?$/.test(path ?? '');
}
