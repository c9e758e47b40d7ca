/** A link from outside leads to the screen of the machine that it names, or else to the list of machines. */
import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { remoteRouteFromDeepLinkParams } from './remoteEntry';

export function RemoteControlDeepLink() {
  const route: Href = remoteRouteFromDeepLinkParams(useLocalSearchParams()) ?? '/settings/machines';
  return <Redirect href={route} />;
}
