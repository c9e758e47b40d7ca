import { KeyboardAvoidingView as LibraryView } from 'react-native-keyboard-controller';
import { withUnistyles } from 'react-native-unistyles';

export const KeyboardAvoidingView = withUnistyles(LibraryView);
