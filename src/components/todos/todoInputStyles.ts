/** Styles of the input for a todo's title. The card around it serves as its border. */
import { StyleSheet } from 'react-native-unistyles';
import { Typography } from '@/theme/typography';

const TITLE_PADDING = 10;

export const todoInputStyles = StyleSheet.create((theme) => ({
  input: {
    ...Typography.default(),
    paddingHorizontal: 0,
    paddingVertical: TITLE_PADDING,
    color: theme.colors.text,
    // The caret shows the focus. Without this, browsers draw their own outline, whatever its width.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
}));
