/** Where the sound of a call comes out, as the user chooses it. */
import { Platform } from 'react-native';

export type CallRoute = 'earpiece' | 'speaker';

/** Only phones have an earpiece to choose. */
export const routeSupported = Platform.OS !== 'web';

export const defaultCallRoute = (): CallRoute => 'earpiece';

export const nextRoute = (route: CallRoute | 'bluetooth'): CallRoute =>
  route === 'speaker' ? 'earpiece' : 'speaker';
