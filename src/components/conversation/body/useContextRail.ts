import { useEffect, useEffectEvent, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import {
  SESSION_CONTEXT_RAIL_MIN_COMPANION_WIDTH,
  SESSION_CONTEXT_RAIL_WIDTH,
} from '@/components/ui/layout/layoutMetrics';
import { useWobbaDesktopChrome } from '@/components/wobba/desktop/desktopChromeStore';
import { GLASS_ACTIONS_BOTTOM } from '@/components/wobba/glassMetrics';
import { useIsBrowserPaneOpen } from '@/sync/browserPane/paneStore';
import { isTauri } from '@/utils/tauri';

/** The rail's first card has a margin of its own, which may overlap the header's buttons. */
const GLASS_ACTIONS_OVERLAP = 8;

/** Whether the window has room for the context rail. Only the desktop app has one, and a browser pane replaces it. */
export function useHasRoomForContextRail(sessionId: string): boolean {
  const { width } = useContentWidth();
  const isPaneOpen = useIsBrowserPaneOpen(sessionId);
  return (
    isTauri() && !isPaneOpen && width >= SESSION_CONTEXT_RAIL_WIDTH + SESSION_CONTEXT_RAIL_MIN_COMPANION_WIDTH
  );
}

/**
 * Whether the rail shows beside a conversation. Under a persona's glass header, a button of that header hides it for
 * all conversations. Elsewhere, it has a close button, which hides it until the conversation is opened again.
 */
export function useContextRail({
  sessionId,
  paneMode,
  isUnderGlass,
  onShown,
}: {
  sessionId: string;
  paneMode: boolean;
  isUnderGlass: boolean;
  onShown: ((shown: boolean) => void) | undefined;
}): {
  isShown: boolean;
  /** The height at its top that the header's buttons cover. */
  top: number;
  close: (() => void) | undefined;
} {
  const safeArea = useSafeAreaInsets();
  const hasRoom = useHasRoomForContextRail(sessionId);
  const isHiddenForAll = useWobbaDesktopChrome(({ railHidden }) => railHidden);
  const [isClosed, setClosed] = useState(false);
  const isShown = hasRoom && !paneMode && !(isUnderGlass ? isHiddenForAll : isClosed);

  const report = useEffectEvent((shown: boolean) => onShown?.(shown));
  useEffect(() => report(isShown), [isShown]);
  return {
    isShown,
    top: isUnderGlass ? safeArea.top + GLASS_ACTIONS_BOTTOM - GLASS_ACTIONS_OVERLAP : 0,
    close: isUnderGlass ? undefined : () => setClosed(true),
  };
}
