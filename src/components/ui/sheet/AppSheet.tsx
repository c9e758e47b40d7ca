/**
 * The container of sheets. On phones it is attached to the bottom edge and can be dragged away; elsewhere it
 * is a centred card.
 */
import type { ReactNode } from 'react';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { ui } from '@/theme/sizeTokens';
import { WindowLayer, type WindowLayerProps } from '../layer/WindowLayer';
import { SheetFrame } from './SheetFrame';
import { sheetPlacement } from './sheetRules';

export { AppSheetScrollContext } from './sheetScroll';

export type AppSheetProps = Pick<
  WindowLayerProps,
  'titleId' | 'descriptionId' | 'initialFocus' | 'hasWords'
> & {
  visible: boolean;
  /** Called when the user wants to close it. The owner decides. */
  onClose: () => void;
  children: ReactNode;
  testID?: string;
  dismissRight?: boolean;
  dismissOnBackdrop?: boolean;
  /** Width of the centred card. */
  width?: number;
  maxWidth?: number;
};

const stay = () => {};

export function AppSheet({
  visible,
  onClose,
  children,
  testID = 'app-sheet',
  dismissRight = true,
  dismissOnBackdrop = true,
  width = ui.content.dialog,
  maxWidth = width,
  ...layer
}: AppSheetProps) {
  const isBottom = sheetPlacement('picker', useIsTablet()) === 'bottom';
  return (
    <WindowLayer
      {...layer}
      visible={visible}
      animation={isBottom ? 'slide' : 'fade'}
      onRequestClose={onClose}
    >
      <SheetFrame
        visible={visible}
        isBottom={isBottom}
        testID={testID}
        dismissRight={dismissRight}
        onClose={layer.hasWords ? stay : onClose}
        onBackdropPress={dismissOnBackdrop && !layer.hasWords ? onClose : undefined}
        maxWidth={Math.min(width, maxWidth)}
      >
        {children}
      </SheetFrame>
    </WindowLayer>
  );
}
