/** Who follows an address that no screen has comes to the home, not to the router's own page outside of the app. */
import { router } from 'expo-router';
import { useEffect } from 'react';

export function UnknownAddress() {
  useEffect(() => router.dismissTo('/'), []);
  return null;
}
