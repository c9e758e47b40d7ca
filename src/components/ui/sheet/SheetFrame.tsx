/**
 * The backdrop and surface of an open sheet, and the drag that moves them. In browsers this works without the
 * gesture library.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { View } from 'react-native';
import { viewElement } from '@/platform/viewElement';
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
  /** Greatest width of the centred card. */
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
    const [behind, moved] = [viewElement(backdrop.current), viewElement(surface.current)];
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
        {/* The layer animates this part, while the drag moves the surface around it. */}
        <View {...movingPart(isBottom ? 'slideUp' : 'grow')}>{children}</View>
      </View>
    </View>
  );
}
