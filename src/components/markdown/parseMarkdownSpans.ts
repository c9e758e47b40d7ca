/** The text of a line as its spans. */
import type { MarkdownSpan } from './markdownModel';

export function parseMarkdownSpans(text: string, _headerCell = false): MarkdownSpan[] {
  return text ? [{ styles: [], text, url: null }] : [];
}
