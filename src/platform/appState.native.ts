import { AppState } from 'react-native';

export function isAppActive(): boolean {
  return AppState.currentState === 'active';
}

export function watchAppState(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription.remove();
}

export function watchWindowFocus(_listener: () => void): () => void {
  return () => {};
}

export function watchWindowBlur(_listener: () => void): () => void {
  return () => {};
}
