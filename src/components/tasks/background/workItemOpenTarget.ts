/** Decides where a conversation shows the thread of an item of background work. */

export function resolveWorkItemOpenTarget({ hasNativePane }: { hasNativePane: boolean }): 'pane' | 'route' {
  return hasNativePane ? 'pane' : 'route';
}

export function buildWorkItemThreadRoute(threadId: string, machineId?: string | null): string {
  const route = `/session/${encodeURIComponent(threadId)}`;
  return machineId ? `${route}?machineId=${encodeURIComponent(machineId)}` : route;
}
