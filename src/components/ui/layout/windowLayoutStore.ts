/**
 * The current layout of the window. The shell writes its input, open dialogs register themselves, and screens
 * read it.
 */
import { create } from 'zustand';
import { computeLayout, type OverlayKind, type WindowLayout, type WindowLayoutInput } from './computeLayout';
import { BROWSER_PANE_DEFAULT_WIDTH } from './layoutMetrics';

type RegisteredOverlay = { id: number; kind: OverlayKind };

type WindowLayoutState = {
  /** Null until the shell has written it. */
  input: WindowLayoutInput | null;
  layout: WindowLayout;
  overlays: readonly RegisteredOverlay[];
  /** Grows with every change. Commands to the desktop host carry it, so that the host can drop stale ones. */
  seq: number;
};

const UNWRITTEN_INPUT: WindowLayoutInput = {
  viewport: { width: 0, height: 0, scale: 1, shellWidth: null },
  platform: 'web',
  formFactor: 'phone',
  hasAppAccess: false,
  intent: {
    sidebar: { mode: 'auto', width: null, railWidth: 64 },
    pane: { open: false, width: BROWSER_PANE_DEFAULT_WIDTH, presentation: 'dock', userOpened: false },
    contextRailHidden: false,
  },
  context: {
    kind: 'normal',
    local: false,
    hasCall: false,
    hasMemory: false,
    pendingInHeader: false,
    hasSearch: false,
    split: false,
  },
  drag: { sidebarWidth: null, paneWidth: null },
  paneAnim: 'none',
  overlays: [],
};

const INITIAL_STATE: WindowLayoutState = {
  input: null,
  layout: computeLayout(UNWRITTEN_INPUT),
  overlays: [],
  seq: 0,
};

export const useWindowLayoutStore = create<WindowLayoutState>()(() => INITIAL_STATE);

let lastOverlayId = 0;

export const layoutWriter = {
  /** Returns the current layout. An input equal to the last one changes nothing and notifies nobody. */
  apply(input: WindowLayoutInput): WindowLayout {
    const current = useWindowLayoutStore.getState();
    if (current.input && JSON.stringify(current.input) === JSON.stringify(input)) return current.layout;
    return write({ input });
  },

  /** Never lowers the number. */
  raiseSeq(seq: number): void {
    if (seq > useWindowLayoutStore.getState().seq) useWindowLayoutStore.setState({ seq });
  },

  reset(): void {
    useWindowLayoutStore.setState(INITIAL_STATE);
  },
};

/** Returns the function that removes the overlay. */
export function registerOverlay(kind: OverlayKind): () => void {
  const id = ++lastOverlayId;
  write({ overlays: [...useWindowLayoutStore.getState().overlays, { id, kind }] });
  return () => {
    const { overlays } = useWindowLayoutStore.getState();
    if (overlays.some((overlay) => overlay.id === id)) {
      write({ overlays: overlays.filter((overlay) => overlay.id !== id) });
    }
  };
}

function write(change: Partial<Pick<WindowLayoutState, 'input' | 'overlays'>>): WindowLayout {
  const { input, overlays, seq } = { ...useWindowLayoutStore.getState(), ...change };
  const layout = layoutOf(input ?? UNWRITTEN_INPUT, overlays);
  useWindowLayoutStore.setState({ input, layout, overlays, seq: seq + 1 });
  return layout;
}

function layoutOf(input: WindowLayoutInput, registered: readonly RegisteredOverlay[]): WindowLayout {
  return computeLayout({ ...input, overlays: [...input.overlays, ...registered.map(({ kind }) => kind)] });
}
