/** Styles of a link within a text. The colour of links is too pale for text, so only the underline has it. */
import { StyleSheet } from 'react-native-unistyles';

export const linkTextStyles = StyleSheet.create((theme) => ({
  link: {
    color: theme.colors.text,
    textDecorationLine: 'underline',
    textDecorationColor: theme.colors.textLink,
  },
}));
