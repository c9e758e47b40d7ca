/** The field for a todo's title. Its card is its frame. */
import { StyleSheet } from 'react-native-unistyles';
import { Typography } from '@/theme/typography';

const TITLE_PADDING = 10;

export const todoInputStyles = StyleSheet.create((theme) => ({
  input: {
    ...Typography.default(),
    paddingHorizontal: 0,
    paddingVertical: TITLE_PADDING,
    color: theme.colors.text,
    // The caret shows the focus. Without a style of its own, browsers draw theirs whatever its width.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
}));
