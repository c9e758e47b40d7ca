/** A link from outside that names a machine leads to its screen; any other to the list of machines. */
import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { remoteRouteFromDeepLinkParams } from './remoteEntry';

export function RemoteControlDeepLink() {
  const route: Href = remoteRouteFromDeepLinkParams(useLocalSearchParams()) ?? '/settings/machines';
  return <Redirect href={route} />;
}
