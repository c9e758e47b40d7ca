/*
 * Shows a card next to a control, above a backdrop that closes it when pressed. An open popover
 * renders in passes: the first yields nothing while the control is measured, the next draws an
 * invisible card, and the card's layout event then supplies its height. Each pass feeds what is
 * known so far into `resolvePopoverPosition`, which picks side, position and size. The
 * measurements live in `OpenPopover`, while the caller owns `visible` and must clear it when
 * `onClose` is called.
 */
import { memo, type ReactNode, useState } from 'react';
import { Pressable, type ScrollViewProps, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { ui } from '@/theme/sizeTokens';
import type { LayoutRect } from '../layout/computeLayout';
import { FloatingOverlay } from './FloatingOverlay';
import { LayoutPortal } from './LayoutPortal';
import { frameForAnchor, popoverViewport } from './overlayGeometry';
import { type PopoverPlacement, resolvePopoverPosition } from './resolvePopoverPosition';
import { type AnchorRef, useAnchorRect } from './useAnchorRect';
import { type OverlayBounds, useOverlayBounds } from './useOverlayBounds';

export type FloatingPopoverProps = Pick<ScrollViewProps, 'keyboardShouldPersistTaps'> & {
  visible: boolean;
  /** The control that the popover belongs to. */
  anchorRef: AnchorRef;
  onClose: () => void;
  children: ReactNode;
  width?: number;
  maxHeight?: number;
  placement?: PopoverPlacement;
  /** Distance between the control and the card. */
  offset?: number;
  testID?: string;
};

/** A card beside the control that opened it. */
export const FloatingPopover = memo(function FloatingPopover({ visible, ...rest }: FloatingPopoverProps) {
  // Hiding unmounts `OpenPopover`, which drops the measured anchor and height. The next opening
  // therefore starts from fresh measurements, and a closed popover keeps no keyboard listeners.
  return visible ? <OpenPopover {...rest} /> : null;
});

function OpenPopover({
  anchorRef,
  onClose,
  children,
  width,
  maxHeight = 320,
  placement = 'bottom-start',
  offset = ui.space[1],
  testID,
  keyboardShouldPersistTaps = 'always',
}: Omit<FloatingPopoverProps, 'visible'>) {
  const bounds = useOverlayBounds('popover');
  const insets = useSafeAreaInsets();
  // The bounds are new objects on each render, so they are turned into a string, which React
  // compares by value. The anchor is measured again when a number in them changes, not on every
  // render.
  const anchor = useAnchorRect(anchorRef, JSON.stringify([bounds.frame, bounds.window]));
  const [contentHeight, setContentHeight] = useState<number | null>(null);
  // This return must stay below the hooks, which have to run in the same order on every render.
  if (!anchor) return null;

  // While `contentHeight` is null, the full `maxHeight` is assumed to be needed. A card that turns
  // out to be short may therefore move back to the requested side after its layout.
  const placed = resolvePopoverPosition({
    anchor,
    viewport: popoverViewport(frameFor(anchor, bounds), bounds.window, insets, ui.space[2]),
    placement,
    width,
    maxHeight,
    offset,
    contentHeight,
  });
  // A card above its anchor is pinned by its bottom edge, so it grows upwards and stays next to
  // the anchor whatever its height. In a window 800 high, an `edgeY` of 296 gives a `bottom` of
  // 504.
  const edge =
    placed.side === 'bottom' ? { top: placed.edgeY } : { bottom: bounds.window.height - placed.edgeY };

  return (
    // If the popover was opened by the keyboard, its first control gets the focus.
    <LayoutPortal onRequestClose={onClose} initialFocus={lastInputModality() === 'keyboard' ? 0 : undefined}>
      <View testID={testID} style={styles.layer}>
        <Pressable
          testID={testID && `${testID}-backdrop`}
          aria-hidden
          tabIndex={-1}
          onPress={onClose}
          style={styles.backdrop}
        />
        <View
          {...{ dataSet: { popoverSide: placed.side } }}
          pointerEvents="box-none"
          onLayout={({ nativeEvent }) => setContentHeight(Math.round(nativeEvent.layout.height))}
          style={[
            styles.positioner,
            { left: placed.left, width: placed.width, ...edge },
            // The side on which the card appears depends on its height, so the card is invisible until it is
            // measured.
            contentHeight === null && styles.unmeasured,
          ]}
        >
          <FloatingOverlay
            maxHeight={placed.maxHeight}
            width={placed.width}
            keyboardShouldPersistTaps={keyboardShouldPersistTaps}
          >
            {children}
          </FloatingOverlay>
        </View>
      </View>
    </LayoutPortal>
  );
}

/** If a browser pane covers the whole main column, the popover may use the whole window. */
function frameFor(anchor: LayoutRect, { frame, window }: OverlayBounds): LayoutRect {
  return frame.width > 0 ? frameForAnchor(frame, anchor) : { x: 0, y: 0, ...window };
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, zIndex: 20_000, elevation: 40 },
  backdrop: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  positioner: { position: 'absolute', zIndex: 20_001, elevation: 41 },
  unmeasured: { opacity: 0 },
});
