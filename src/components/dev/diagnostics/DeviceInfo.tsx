/** The measurements that determine the shell's device class and the height of its header. */
import { Dimensions, PixelRatio, Platform, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { layout } from '@/components/ui/layout/ContentColumn';
import { manifestFields } from '@/config/manifestExtra';
import { getDeviceType, isRunningOnMac, useHeaderHeight } from '@/hooks/useDeviceClass';
import { runningManifest } from '@/platform/appManifest';
import { platformName } from '@/platform/runningApp';
import { deviceInfoRows } from './deviceInfoRows';

/**
 * Collects the facts and leaves every calculation and all number formatting to deviceInfoRows. The
 * window hook renders this component again after a resize or rotation, and that render also
 * rereads the values that don't come from hooks, such as the screen size and the pixel ratio,
 * which can't trigger a render themselves.
 */
export function DeviceInfo() {
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const headerHeight = useHeaderHeight();
  const platform = platformName();
  const groups = deviceInfoRows({
    window,
    screen: Dimensions.get('screen'),
    pixelRatio: PixelRatio.get(),
    insets,
    deviceType: getDeviceType(),
    isMac: isRunningOnMac(),
    headerHeight,
    maxWidth: layout.maxWidth,
    platform,
    // In browsers, this would be the version of a library.
    platformVersion: platform === 'web' ? undefined : Platform.Version,
    manifest: manifestFields(runningManifest()),
  });
  // The names serve as keys within their group, so two rows of one group must not share a name.
  // The values arrive as finished text with their units.
  return (
    <ItemList testID="screen-dev-device-info">
      {groups.map(({ title, rows }) => (
        <ItemGroup key={title} title={title}>
          {rows.map(([name, value]) => (
            <Item key={name} title={name} detail={value} />
          ))}
        </ItemGroup>
      ))}
    </ItemList>
  );
}
