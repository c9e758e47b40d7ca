import { useSegments } from 'expo-router';
import { useEffect } from 'react';
import { tracking } from '@/track/analytics';

/** Tells the product analytics which screens are seen. */
export function useTrackScreens(): void {
  const name = screenNameOf(useSegments());
  useEffect(() => tracking?.screen(name), [name]);
}

/** Segments are named as their files are ("[id]"), so the name tells nothing about the user. */
function screenNameOf(segments: readonly string[]): string {
  return segments.filter((segment) => !segment.startsWith('(')).join('/');
}
