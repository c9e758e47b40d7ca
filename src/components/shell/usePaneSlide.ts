/** The browser pane as the window shows it: it slides in and out, and stays as it was until it is gone. */
import { useState } from 'react';
import type { WindowLayoutInput } from '@/components/ui/layout/computeLayout';
import { isPaneOnOtherMachine } from '@/sync/browserPane/paneScopes';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { useStorage } from '@/sync/store/storage';

type Phase = 'closed' | 'opening' | 'open' | 'closing';

export type PaneSlide = {
  phase: Phase;
  /** Whose pane it is. */
  sessionId: string | null;
  /** As its user wants it. */
  width: number;
  /** The column has come to rest. */
  onRest: () => void;
};

export function usePaneSlide(): PaneSlide {
  const { sessionId, isOpen, width } = useOpenPane();
  const [phase, setPhase] = useState<Phase>('closed');
  const [shown, setShown] = useState({ sessionId, width });

  // While it slides out, another conversation may be on screen already.
  if (isOpen && (shown.sessionId !== sessionId || shown.width !== width)) setShown({ sessionId, width });
  const isWanted = phase === 'opening' || phase === 'open';
  if (isOpen !== isWanted) setPhase(isOpen ? 'opening' : 'closing');
  return { phase, ...shown, onRest: () => setPhase(isOpen ? 'open' : 'closed') };
}

export function paneAnimation(phase: Phase): WindowLayoutInput['paneAnim'] {
  return phase === 'opening' || phase === 'closing' ? phase : 'none';
}

/** This computer can't draw the browser of another one's conversation. */
function useOpenPane() {
  const sessionId = useCefBrowserPaneStore(({ activeSessionId }) => activeSessionId);
  const isWanted = useCefBrowserPaneStore(({ open }) => open);
  const width = useCefBrowserPaneStore((state) => state.width);
  const isHere = useStorage(() => !sessionId || !isPaneOnOtherMachine(sessionId));
  return { sessionId, width, isOpen: isWanted && isHere };
}
