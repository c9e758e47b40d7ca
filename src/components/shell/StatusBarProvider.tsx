/** Keeps the phone's status bar readable on the app's theme, which may differ from the system's. */
import { StatusBar } from 'expo-status-bar';
import { useUnistyles } from 'react-native-unistyles';

export function StatusBarProvider() {
  const { dark } = useUnistyles().theme;
  return <StatusBar style={dark ? 'light' : 'dark'} animated />;
}
