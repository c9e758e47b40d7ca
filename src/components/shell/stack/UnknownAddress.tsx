/** Redirects an unknown address to the home. The router's own page for this has nothing of the app. */
import { router } from 'expo-router';
import { useEffect } from 'react';

export function UnknownAddress() {
  useEffect(() => router.dismissTo('/'), []);
  return null;
}
