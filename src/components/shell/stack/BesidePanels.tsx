/** Keeps a screen usable beside the panel that has opened from it, if the window has room for both. */
import type { ReactNode } from 'react';
import { useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  besidePanel,
  isCoveredRoute,
  PANEL_MIN_COMPANION_WIDTH,
  PANEL_WIDTH,
  type PanelsAbove,
} from '@/components/navigation/navRouteKinds';
import { ContentWidthOverride, useContentWidth } from '@/components/ui/layout/contentWidth';
import { usePaneSideInset } from '@/components/ui/occlusion/useOverlayPlacement';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { BesidePanelContext, CoveredScreenContext } from '@/hooks/useScreenActive';

type StackNavigation = {
  getState(): { routes: readonly { key: string; name: string }[] };
  addListener(type: 'state', listener: () => void): () => void;
};

/**
 * Wraps a single screen of the stack. The routes above it decide whether it gets narrower, and its
 * children learn through contexts whether a panel is beside them or something covers them.
 */
export function BesidePanels({
  routeKey,
  navigation,
  children,
}: {
  routeKey: string;
  navigation: StackNavigation;
  children: ReactNode;
}) {
  const split = useIsTablet();
  const subscribe = (listener: () => void) => navigation.addListener('state', listener);
  // The snapshot is a plain string, so a change of the routes that leaves the result the same
  // causes no new render. An object built here would differ at each read and make React render
  // without end.
  const above = useSyncExternalStore(
    subscribe,
    (): PanelsAbove => besidePanel(navigation.getState().routes, routeKey),
  );
  // In split mode a panel doesn't count as covering, even if it lies over the screen for lack of
  // room.
  const isCovered = useSyncExternalStore(subscribe, () =>
    isCoveredRoute(navigation.getState().routes, routeKey, split),
  );
  const { width } = useContentWidth();
  const paneInset = usePaneSideInset();
  // With a width of 900 and no inset, 460 remain beside the panel, which is enough. With 800, only
  // 360 remain, less than the minimum of 400, so the screen keeps its full width.
  const besideWidth = width - paneInset - PANEL_WIDTH;
  // The value 'sheet' makes room too, since a panel is still open then. The screen thus keeps its
  // width when a sheet opens over the panel.
  const makesRoom = split && above !== 'none' && besideWidth >= PANEL_MIN_COMPANION_WIDTH;
  // The elements are the same with and without a panel, so the children keep their state when one
  // opens or closes.
  return (
    <BesidePanelContext value={split && above === 'panels'}>
      <CoveredScreenContext value={isCovered}>
        <ContentWidthOverride width={makesRoom ? besideWidth : width}>
          <View style={[styles.screen, makesRoom && { marginRight: paneInset + PANEL_WIDTH }]}>
            {children}
          </View>
        </ContentWidthOverride>
      </CoveredScreenContext>
    </BesidePanelContext>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, minWidth: 0 },
});
