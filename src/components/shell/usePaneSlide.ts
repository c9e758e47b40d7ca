/** The state of the browser pane on screen. It slides in and out, and keeps its content until it has gone. */
import { useState } from 'react';
import type { WindowLayoutInput } from '@/components/ui/layout/computeLayout';
import { isPaneOnOtherMachine } from '@/sync/browserPane/paneScopes';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { useStorage } from '@/sync/store/storage';

type Phase = 'closed' | 'opening' | 'open' | 'closing';

export type PaneSlide = {
  phase: Phase;
  /** The conversation that the pane belongs to. */
  sessionId: string | null;
  /** The width that the user has chosen. */
  width: number;
  /** Call this when the column has come to rest. */
  onRest: () => void;
};

export function usePaneSlide(): PaneSlide {
  const { sessionId, isOpen, width } = useOpenPane();
  const [phase, setPhase] = useState<Phase>('closed');
  const [shown, setShown] = useState({ sessionId, width });

  // While the pane slides out, another conversation may already be on screen.
  if (isOpen && (shown.sessionId !== sessionId || shown.width !== width)) setShown({ sessionId, width });
  const isWanted = phase === 'opening' || phase === 'open';
  if (isOpen !== isWanted) setPhase(isOpen ? 'opening' : 'closing');
  return { phase, ...shown, onRest: () => setPhase(isOpen ? 'open' : 'closed') };
}

export function paneAnimation(phase: Phase): WindowLayoutInput['paneAnim'] {
  return phase === 'opening' || phase === 'closing' ? phase : 'none';
}

/** This computer can't show the browser of a conversation that runs on another one. */
function useOpenPane() {
  const sessionId = useCefBrowserPaneStore(({ activeSessionId }) => activeSessionId);
  const isWanted = useCefBrowserPaneStore(({ open }) => open);
  const width = useCefBrowserPaneStore((state) => state.width);
  const isHere = useStorage(() => !sessionId || !isPaneOnOtherMachine(sessionId));
  return { sessionId, width, isOpen: isWanted && isHere };
}
