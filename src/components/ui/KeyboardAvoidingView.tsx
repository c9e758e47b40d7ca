import { KeyboardAvoidingView as PlatformView } from 'react-native';

/** The platform's view. The style runtime wraps it, as it does all that are imported by name, so its styles follow the theme. */
export const KeyboardAvoidingView = PlatformView;
