const NATIVE_TEXT_MAX_CHARS = 4000;

/** Splits a text into pieces that a native text element can show, mostly at line breaks. */
export function nativeTextChunks(text: string): string[] {
  const chunks: string[] = [];
  let start = 0;
  while (text.length - start > NATIVE_TEXT_MAX_CHARS) {
    const lineEnd = text.lastIndexOf('\n', start + NATIVE_TEXT_MAX_CHARS - 1) + 1;
    const end = lineEnd > start ? lineEnd : start + NATIVE_TEXT_MAX_CHARS;
    chunks.push(text.slice(start, end));
    start = end;
  }
  chunks.push(text.slice(start));
  return chunks;
}
