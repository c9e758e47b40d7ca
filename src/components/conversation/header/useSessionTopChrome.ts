import { useDeviceType, useHeaderHeight, useIsLandscape, useIsTablet } from '@/hooks/useDeviceClass';
import { useWindowValue } from '@/hooks/useWindowValue';
import { platformName } from '@/platform/runningApp';

/** No phone on its side is higher. A browser's window may be small and wide, and still have room for a header. */
const PHONE_SIDE_MAX_HEIGHT = 500;

/** A phone on its side has no room for a header: a round button leads back instead. */
export function useSessionTopChrome(paneMode: boolean): {
  showLandscapeBackButton: boolean;
  showSessionHeader: boolean;
} {
  const isSmall = useDeviceType() === 'phone';
  const isLow = useWindowValue(({ height }) => height < PHONE_SIDE_MAX_HEIGHT);
  const split = useIsTablet();
  const isPhone = isSmall && !split && (isLow || platformName() !== 'web');
  const showLandscapeBackButton = useIsLandscape() && isPhone && !paneMode;
  return { showLandscapeBackButton, showSessionHeader: !paneMode && !showLandscapeBackButton };
}

export function useSessionTopOverlayHeight(paneMode: boolean): number {
  const height = useHeaderHeight();
  return useSessionTopChrome(paneMode).showSessionHeader ? height : 0;
}
