/** A change of server builds the navigation anew, at the home. The screens on which servers are chosen ask to be reopened. */
import { router } from 'expo-router';
import { useEffect } from 'react';

let keptPath: string | null = null;

export function keepPlaceAcrossServerChange(path: string): void {
  keptPath = path;
}

export function useReopenKeptPlace(): void {
  useEffect(() => {
    if (keptPath !== null) router.navigate(keptPath);
    keptPath = null;
  }, []);
}
