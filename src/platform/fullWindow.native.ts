import { Dimensions } from 'react-native';

/** Phones don't count the keyboard as a change of the window. */
export const fullWindowSize = () => Dimensions.get('window');

export const isPageLowered = () => false;

/** On phones, nothing but a text field reports a focus. */
export const isTyping = () => true;
