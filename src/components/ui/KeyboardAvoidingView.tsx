import { KeyboardAvoidingView as PlatformView } from 'react-native';

/**
 * The platform's view, with its styles bound to the theme: the style runtime does so for every view that is
 * imported by name.
 */
export const KeyboardAvoidingView = PlatformView;
