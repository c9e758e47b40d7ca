import { useSegments } from 'expo-router';
import { useEffect } from 'react';
import { tracking } from '@/track/analytics';

/** Reports the screens that are seen to the product analytics. */
export function useTrackScreens(): void {
  const name = screenNameOf(useSegments());
  useEffect(() => tracking?.screen(name), [name]);
}

/** Segments are named as their files are ("[id]"), so the name reveals nothing about the user. */
function screenNameOf(segments: readonly string[]): string {
  return segments.filter((segment) => !segment.startsWith('(')).join('/');
}
