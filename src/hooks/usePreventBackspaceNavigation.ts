import { useEffect } from 'react';
import { isTauri } from '@/utils/tauri';

/** The desktop host's web view takes Backspace outside a field for "go back". */
export function usePreventBackspaceNavigation(): void {
  useEffect(() => {
    if (!isTauri()) return;
    window.addEventListener('keydown', holdBackspace);
    return () => window.removeEventListener('keydown', holdBackspace);
  }, []);
}

function holdBackspace(event: KeyboardEvent): void {
  const { key, target } = event;
  const isTyping = target instanceof Element && target.matches(':read-write');
  if (key === 'Backspace' && !isTyping) event.preventDefault();
}
