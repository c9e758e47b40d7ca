import { AppState, Platform } from 'react-native';

/** An iPhone's app is "inactive" while the Control Centre, a call or a question of the system lies over it. */
export function isAppActive(): boolean {
  return AppState.currentState !== 'background';
}

export function watchAppState(listener: (active: boolean) => void): () => void {
  let wasActive = isAppActive();
  const subscription = AppState.addEventListener('change', (state) => {
    const isActive = state !== 'background';
    if (isActive === wasActive) return;
    wasActive = isActive;
    listener(isActive);
  });
  return () => subscription.remove();
}

/** Android gives an app the focus only some time after it has come to the front. */
export function watchWindowFocus(listener: () => void): () => void {
  const subscription =
    Platform.OS === 'android'
      ? AppState.addEventListener('focus', listener)
      : AppState.addEventListener('change', (state) => state === 'active' && listener());
  return () => subscription.remove();
}

export function watchWindowBlur(listener: () => void): () => void {
  const subscription =
    Platform.OS === 'android'
      ? AppState.addEventListener('blur', listener)
      : AppState.addEventListener('change', (state) => state === 'inactive' && listener());
  return () => subscription.remove();
}
