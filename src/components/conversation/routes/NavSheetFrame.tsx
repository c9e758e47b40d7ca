/**
 * The frame of every page that opens from a conversation. On a phone it is an ordinary screen or a sheet;
 * beside a sidebar it is a panel at the right, or a card over the dimmed conversation.
 */
import { type Href, useIsFocused, useLocalSearchParams } from 'expo-router';
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useNavBack } from '@/components/navigation/navActions';
import { type NavFrame, type NavKind, navFrame, PANEL_WIDTH } from '@/components/navigation/navRouteKinds';
import { movingPart } from '@/components/ui/layer/movingPart';
import { ContentWidthOverride, useContentWidth } from '@/components/ui/layout/contentWidth';
import { useOverlayPlacement, usePaneSideInset } from '@/components/ui/occlusion/useOverlayPlacement';
import { useRegisterOverlay } from '@/components/ui/sheet/overlayStore';
import { SheetBackdrop } from '@/components/ui/sheet/SheetBackdrop';
import { frameIsModal } from '@/components/ui/sheet/sheetRules';
import { LayerToast } from '@/components/ui/toast/ToastHost';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { platformName } from '@/platform/runningApp';
import { ui } from '@/theme/sizeTokens';
import { useConversationBeneath } from './useConversationBeneath';
import { useNavSheetKeys } from './useNavSheetKeys';

/** Width for a page that needs more room, such as a conversation. */
export const PANEL_WIDE_WIDTH = 960;

export type NavSheetFrameProps = {
  kind: NavKind;
  /** Names the sheet or panel for screen readers. */
  label?: string;
  /** Replaces the usual width of panels and cards. */
  wideWidth?: number;
  /** Where going back leads if the page was opened by its address. */
  fallback?: Href;
  testID?: string;
  children: ReactNode;
};

export function NavSheetFrame({ kind, label, wideWidth, fallback, testID, children }: NavSheetFrameProps) {
  const frame = navFrame(kind, useIsTablet());
  const isFocused = useIsFocused();
  const { top, bottom } = useSafeAreaInsets();
  const { width } = useContentWidth();
  const ownWidth = frame === 'side' || frame === 'center' ? wideWidth : undefined;
  const back = useNavBack(fallback);
  const view = useRef<View>(null);
  const { id } = useLocalSearchParams<{ id: string }>();
  useConversationBeneath(id);

  const isModal = frame !== 'native' && frameIsModal(frame);
  const isModalInFront = isModal && isFocused;
  useRegisterOverlay(kind === 'sheet' && isFocused);
  const { rightInset } = useOverlayPlacement('modal', { space: 'tree', active: isModalInFront });
  const paneInset = usePaneSideInset();
  useNavSheetKeys({
    frame: view,
    active: isFocused && frame !== 'native',
    isBehind: frame === 'side' && !isFocused,
    isModal,
    passThrough: frame === 'side',
    onBack: back,
  });

  // The structure is the same for every frame, so that the page keeps its state when the window becomes wide
  // or narrow.
  const look = looks[frame];
  const rightEdge = isModal ? rightInset : frame === 'side' ? paneInset : 0;
  return (
    <View
      ref={isModal ? view : undefined}
      tabIndex={isModal ? -1 : undefined}
      pointerEvents={frame === 'side' ? 'box-none' : 'auto'}
      style={[look.place, { right: rightEdge }]}
    >
      {isModal && (
        <View style={styles.scrim}>
          <SheetBackdrop testID={`${testID ?? 'nav-sheet'}-backdrop`} onPress={back} />
        </View>
      )}
      <View
        ref={frame === 'side' ? view : undefined}
        tabIndex={frame === 'side' ? -1 : undefined}
        {...(isModal && {
          ...movingPart(frame === 'bottom' ? 'slideUp' : 'grow'),
          role: 'dialog',
          'aria-modal': true,
          'aria-label': label,
        })}
        // A "region" would be another element, and lose the page's state when the frame changes.
        {...(frame === 'side' && !!label && { role: 'group', 'aria-label': label })}
        accessibilityViewIsModal={isModal}
        testID={testID}
        style={[
          look.page,
          ownWidth !== undefined && { width: ownWidth },
          // The system draws its sheets below the status bar.
          { paddingTop: kind === 'panel' ? top : 0 },
          { paddingBottom: frame === 'bottom' ? bottom : 0 },
        ]}
      >
        <ContentWidthOverride width={Math.min(width, ownWidth ?? frameWidths[frame])}>
          {children}
        </ContentWidthOverride>
        {/* An iPhone's own sheets hide the toasts of the page. */}
        {frame === 'native' && kind === 'sheet' && platformName() === 'ios' && <LayerToast />}
      </View>
    </View>
  );
}

/** The greatest width of a page in each frame. Its composers, tables and gutters adapt to it. */
const frameWidths: Record<NavFrame, number> = {
  native: Number.POSITIVE_INFINITY,
  side: PANEL_WIDTH,
  center: ui.content.dialog,
  bottom: Number.POSITIVE_INFINITY,
};

const styles = StyleSheet.create({
  scrim: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
});

const EDGES = { position: 'absolute', top: 0, bottom: 0, left: 0 } as const;
const WITHOUT_OUTLINE = { _web: { outlineStyle: 'none' } } as const;

const nativeLook = StyleSheet.create((theme) => ({
  place: EDGES,
  page: { flex: 1, backgroundColor: theme.colors.surface },
}));
const sideLook = StyleSheet.create((theme) => ({
  place: { ...EDGES, flexDirection: 'row', justifyContent: 'flex-end' },
  page: {
    ...WITHOUT_OUTLINE,
    width: PANEL_WIDTH,
    maxWidth: '100%',
    backgroundColor: theme.colors.surface,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: theme.colors.divider,
  },
}));
const centerLook = StyleSheet.create((theme) => ({
  place: { ...EDGES, ...WITHOUT_OUTLINE, alignItems: 'center', justifyContent: 'center' },
  page: {
    width: ui.content.dialog,
    maxWidth: '92%',
    minHeight: '40%',
    maxHeight: '86%',
    borderRadius: ui.radius.dialog,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    overflow: 'hidden',
    backgroundColor: theme.colors.surface,
  },
}));
const bottomLook = StyleSheet.create((theme) => ({
  place: { ...EDGES, ...WITHOUT_OUTLINE, justifyContent: 'flex-end' },
  page: {
    minHeight: '50%',
    maxHeight: '90%',
    borderTopLeftRadius: ui.radius.dialog,
    borderTopRightRadius: ui.radius.dialog,
    overflow: 'hidden',
    backgroundColor: theme.colors.surface,
  },
}));
const looks = { native: nativeLook, side: sideLook, center: centerLook, bottom: bottomLook };
