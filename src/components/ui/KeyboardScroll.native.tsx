import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { withUnistyles } from 'react-native-unistyles';

export const KeyboardScroll = withUnistyles(KeyboardAwareScrollView);
