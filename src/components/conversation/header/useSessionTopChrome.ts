import { useDeviceType, useHeaderHeight, useIsLandscape, useIsTablet } from '@/hooks/useDeviceClass';
import { useFullWindowValue } from '@/hooks/useWindowValue';
import { platformName } from '@/platform/runningApp';

/**
 * Phones in landscape are lower than this. A small, wide browser window may be higher, and then has room for a header.
 */
const PHONE_SIDE_MAX_HEIGHT = 500;

/** A phone in landscape has no room for a header, and shows a round back button instead. */
export function useSessionTopChrome(paneMode: boolean): {
  showLandscapeBackButton: boolean;
  showSessionHeader: boolean;
} {
  const isSmall = useDeviceType() === 'phone';
  const isLow = useFullWindowValue(({ height }) => height < PHONE_SIDE_MAX_HEIGHT);
  const split = useIsTablet();
  const isPhone = isSmall && !split && (isLow || platformName() !== 'web');
  const showLandscapeBackButton = useIsLandscape() && isPhone && !paneMode;
  return { showLandscapeBackButton, showSessionHeader: !paneMode && !showLandscapeBackButton };
}

export function useSessionTopOverlayHeight(paneMode: boolean): number {
  const height = useHeaderHeight();
  return useSessionTopChrome(paneMode).showSessionHeader ? height : 0;
}
