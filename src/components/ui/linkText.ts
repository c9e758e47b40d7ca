/** A link within running text. The colour of links is too pale for words, so it draws their underline. */
import { StyleSheet } from 'react-native-unistyles';

export const linkTextStyles = StyleSheet.create((theme) => ({
  link: {
    color: theme.colors.text,
    textDecorationLine: 'underline',
    textDecorationColor: theme.colors.textLink,
  },
}));
