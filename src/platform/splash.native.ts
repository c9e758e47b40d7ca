/** The phone's splash screen, which stays until a start has come to its end. */
import * as SplashScreen from 'expo-splash-screen';

const FADE_MS = 300;

export function keepSplash(): void {
  SplashScreen.setOptions({ fade: true, duration: FADE_MS });
  // It fails only when the screen has gone already: there is nothing to keep then.
  SplashScreen.preventAutoHideAsync().catch(() => {});
}

export function hideSplash(): void {
  SplashScreen.hide();
}
