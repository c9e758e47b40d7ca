import type { WindowLayoutInput } from './computeLayout';

type Change = Partial<Omit<WindowLayoutInput, 'viewport' | 'intent' | 'context'>> & {
  width?: number;
  height?: number;
  scale?: number;
  shellWidth?: number;
  sidebar?: Partial<WindowLayoutInput['intent']['sidebar']>;
  pane?: Partial<WindowLayoutInput['intent']['pane']>;
  context?: Partial<WindowLayoutInput['context']>;
};

/** The input for a macOS desktop window of 1440 × 900 with its browser pane closed, with the given changes. */
export function layoutInput({
  width = 1440,
  height = 900,
  scale = 1,
  shellWidth,
  sidebar,
  pane,
  context,
  ...rest
}: Change = {}): WindowLayoutInput {
  return {
    viewport: { width, height, scale, shellWidth: shellWidth ?? null },
    platform: 'mac',
    formFactor: 'desktop',
    hasAppAccess: true,
    intent: {
      sidebar: { mode: 'auto', width: null, railWidth: 64, ...sidebar },
      pane: { open: false, width: 460, presentation: 'dock', userOpened: false, ...pane },
      contextRailHidden: false,
    },
    context: {
      kind: 'normal',
      local: true,
      hasCall: false,
      hasMemory: false,
      pendingInHeader: false,
      hasSearch: false,
      split: true,
      ...context,
    },
    drag: { sidebarWidth: null, paneWidth: null },
    paneAnim: 'none',
    overlays: [],
    ...rest,
  };
}
