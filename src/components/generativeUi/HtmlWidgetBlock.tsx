import type { InlineUiActions } from '@/components/markdown/markdownModel';

type HtmlWidgetBlockProps = {
  source: string;
  incomplete: boolean;
  actions: InlineUiActions;
  /** The widget's place among those of its message. */
  index: number;
};

export function HtmlWidgetBlock(_: HtmlWidgetBlockProps) {
  return null;
}
