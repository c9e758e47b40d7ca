/** Styles of a link within a text. */
import { StyleSheet } from 'react-native-unistyles';

export const linkTextStyles = StyleSheet.create((theme) => ({
  link: { color: theme.colors.ink.textLink, textDecorationLine: 'underline' },
}));
