import { createContext, useState } from 'react';
import { isInteractionEntryRoute, rendersStandaloneInteraction } from './interactionLinks';

/** True when there is no page to go back to. */
export const StandaloneInteractionContext = createContext(false);

/**
 * Whether the app, opened straight on a request, shows it without the sidebar. Once the user has gone elsewhere the
 * frame stays, also when they come back.
 */
export function useStandaloneInteractionShell(path: string | null | undefined): boolean {
  const [firstPath] = useState(path);
  const [hasLeft, setHasLeft] = useState(false);
  if (!hasLeft && !isInteractionEntryRoute(path)) setHasLeft(true);
  return !hasLeft && rendersStandaloneInteraction(firstPath, path);
}
