/** The same for Android's back button. It remembers only the latest page. */
import { BackHandler } from 'react-native';

let latest: { isShown: () => boolean; goBack: () => void } | null = null;
let stop = () => {};

export function catchBack(isShown: () => boolean, goBack: () => void): void {
  stop();
  latest = { isShown, goBack };
  const subscription = BackHandler.addEventListener('hardwareBackPress', followCaughtBack);
  stop = () => subscription.remove();
}

export function followCaughtBack(): boolean {
  if (!latest?.isShown()) return false;
  const { goBack } = latest;
  latest = null;
  stop();
  goBack();
  return true;
}
