type CodeProps = { language?: string; selectable: boolean };

export function RenderCodeBlock(_: CodeProps & { content: string }) {
  return null;
}

/** Code in colours, without a panel around it. */
export function SimpleSyntaxHighlighter(_: CodeProps & { code: string }) {
  return null;
}
