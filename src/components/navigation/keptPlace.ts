/** A change of server remounts the navigation at the home. This reopens the screen on which the server was changed. */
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
