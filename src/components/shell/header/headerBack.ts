/** Whether a screen's header offers a way back, and where it leads when no screen lies below. */

export type HeaderBack = 'hidden' | 'back' | 'fallback';

export function resolveHeaderBack(screen: {
  hasPrevious: boolean;
  /** Also where no screen lies below, as after a link from outside. */
  alwaysOffered: boolean;
  hiddenByOptions: boolean;
}): HeaderBack {
  if (screen.hiddenByOptions) return 'hidden';
  if (screen.hasPrevious) return 'back';
  return screen.alwaysOffered ? 'fallback' : 'hidden';
}

/** One level up: from what belongs to a conversation to the conversation, from anything else to the home. */
export function headerBackFallbackHref(routeName: string, params: object = {}): string {
  const id = 'id' in params ? params.id : undefined;
  return routeName.startsWith('session/[id]/') && typeof id === 'string' && id
    ? `/session/${encodeURIComponent(id)}`
    : '/';
}
