/** The device class of this window and this screen, now and as the window changes. */
import { Dimensions, Platform, type ScaledSize } from 'react-native';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { fullWindowSize } from '@/platform/fullWindow';
import { platformName } from '@/platform/runningApp';
import {
  calculateDeviceDimensions,
  calculateHeaderHeight,
  type DeviceType,
  determineDeviceType,
  determineShellLayout,
  isNativeTabletDevice,
} from '@/utils/deviceClass';
import { isTauri } from '@/utils/tauri';
import { useFullWindowValue } from './useWindowValue';

/** In points. Lower than a phone that lies on its side. */
const LOW_WINDOW = 340;

type Size = Pick<ScaledSize, 'width' | 'height'>;

/** The type by the whole display, however small the window. */
export function getDeviceType(): DeviceType {
  return deviceTypeOf(Dimensions.get('screen'));
}

/** The type by the size of the window. */
export function useDeviceType(): DeviceType {
  return useFullWindowValue(deviceTypeOf);
}

export function useIsLandscape(): boolean {
  return useFullWindowValue(isLandscape);
}

/** Whether the shell is split. That doesn't depend on the device alone: a tablet in portrait has the stack shell. */
export function useIsTablet(): boolean {
  return useFullWindowValue(hasSplitShell);
}

/** `useIsTablet` for code outside components. */
export function isSplitShellNow(): boolean {
  return hasSplitShell(fullWindowSize());
}

/** Whether there is little room below one another, as after zooming a page to 400 %. */
export function useIsLowWindow(): boolean {
  return useFullWindowValue(({ height }) => height < LOW_WINDOW);
}

export function useHeaderHeight(): number {
  return useFullWindowValue(headerHeightIn);
}

export function isRunningOnMac(): boolean {
  return isMacTauri();
}

function hasSplitShell(window: Size): boolean {
  const platform = platformName();
  const layout = determineShellLayout({
    platform,
    isTauri: isTauri(),
    windowDiagonalInches: diagonalInches(window),
    windowWidth: window.width,
    windowHeight: window.height,
    isTabletDevice: isNativeTabletDevice({
      platform,
      isPad: isPad(),
      screenDiagonalInches: diagonalInches(Dimensions.get('screen')),
    }),
  });
  return layout === 'split';
}

function headerHeightIn(window: Size): number {
  return calculateHeaderHeight({
    platform: platformName(),
    isLandscape: isLandscape(window),
    isPad: isPad(),
    deviceType: deviceTypeOf(window),
    isMacCatalyst: isRunningOnMac(),
  });
}

function deviceTypeOf(size: Size): DeviceType {
  return determineDeviceType({
    diagonalInches: diagonalInches(size),
    platform: platformName(),
    isPad: isPad(),
  });
}

function diagonalInches({ width, height }: Size): number {
  return calculateDeviceDimensions({ widthPoints: width, heightPoints: height }).diagonalInches;
}

function isLandscape({ width, height }: Size): boolean {
  return width > height;
}

function isPad(): boolean {
  return Platform.OS === 'ios' && Platform.isPad;
}
