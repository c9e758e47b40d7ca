/** Backdrop and surface of an open sheet, and the drag that moves them. Browsers do without the gesture library. */
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { View } from 'react-native';
import { movingPart } from '../layer/movingPart';
import { SheetBackdrop } from './SheetBackdrop';
import { sheetStyles } from './sheetStyles';
import { followSheetTouches } from './sheetTouches';

export type SheetFrameProps = {
  visible: boolean;
  isBottom: boolean;
  testID: string;
  dismissRight: boolean;
  onClose: () => void;
  onBackdropPress?: () => void;
  /** Of the centred card. */
  maxWidth: number;
  children: ReactNode;
};

export function SheetFrame({
  isBottom,
  testID,
  dismissRight,
  onClose,
  onBackdropPress,
  maxWidth,
  children,
}: SheetFrameProps) {
  const backdrop = useRef<View>(null);
  const surface = useRef<View>(null);
  const close = useEffectEvent(onClose);

  useEffect(() => {
    const [behind, moved] = [elementOf(backdrop.current), elementOf(surface.current)];
    if (!isBottom || !behind || !moved) return;
    return followSheetTouches({ surface: moved, backdrop: behind, dismissRight, onClose: () => close() });
  }, [isBottom, dismissRight]);

  return (
    <View testID={testID} style={[sheetStyles.frame, isBottom && sheetStyles.atBottom]}>
      <View ref={backdrop} style={sheetStyles.fill}>
        <SheetBackdrop testID={`${testID}-backdrop`} onPress={onBackdropPress} />
      </View>
      <View
        ref={surface}
        testID={`${testID}-surface`}
        style={isBottom ? sheetStyles.sheet : [sheetStyles.card, { maxWidth }]}
      >
        {/* The layer brings this part in; the drag moves the surface around it. */}
        <View {...movingPart(isBottom ? 'slideUp' : 'grow')}>{children}</View>
      </View>
    </View>
  );
}

/** In browsers a view is its element. */
function elementOf(view: unknown): HTMLElement | null {
  return view instanceof HTMLElement ? view : null;
}
