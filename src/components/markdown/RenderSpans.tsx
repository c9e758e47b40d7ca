import type { StyleProp, TextStyle } from 'react-native';
import type { MarkdownSpan } from './markdownModel';

type RenderSpansProps = { spans: readonly MarkdownSpan[]; baseStyle?: StyleProp<TextStyle> };

/** Spans as the runs of one text, which the caller draws around them. */
export function RenderSpans({ spans }: RenderSpansProps) {
  return spans.map(({ text }) => text).join('');
}
