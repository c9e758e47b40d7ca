/** Decides whether a header has a back button, and where it leads if the stack holds no screen below. */

export type HeaderBack = 'hidden' | 'back' | 'fallback';

export function resolveHeaderBack(screen: {
  hasPrevious: boolean;
  /** Shows the button even if the stack holds no screen below, as after following a link. */
  alwaysOffered: boolean;
  hiddenByOptions: boolean;
}): HeaderBack {
  if (screen.hiddenByOptions) return 'hidden';
  if (screen.hasPrevious) return 'back';
  return screen.alwaysOffered ? 'fallback' : 'hidden';
}

/** Returns the address one level up: the conversation for its own pages, otherwise the home. */
export function headerBackFallbackHref(routeName: string, params: object = {}): string {
  const id = 'id' in params ? params.id : undefined;
  return routeName.startsWith('session/[id]/') && typeof id === 'string' && id
    ? `/session/${encodeURIComponent(id)}`
    : '/';
}
