/** Characters that nobody sees, though an agent or a machine reads them, and marks that only order the text around them. */
const HIDDEN = /(?![\t\n])[\p{Default_Ignorable_Code_Point}\p{Cc}\u2028\u2029\u2800\ufff9-\ufffb]/u;

/** The letters of Arabic, Indic and South-East Asian scripts, whose shapes and line breaks depend on joiners. */
const JOINED = String.raw`[\u0620-\u109f\u1780-\u17b3\u17b6-\u17ff]`;

/** Where a hidden character belongs to what one sees. */
const DRAWN = [
  String.raw`\r(?![^\n])`,
  String.raw`${JOINED}[\u200b-\u200d]`,
  String.raw`[\u200b-\u200d](?=${JOINED})`,
  String.raw`\p{Emoji}[\ufe0e\ufe0f]?\u200d(?=\p{Extended_Pictographic})`,
  String.raw`\p{Emoji}[\ufe0e\ufe0f]`,
  // The flags of England, Scotland and Wales.
  String.raw`\u{1f3f4}\u{e0067}\u{e0062}(?:\u{e0065}\u{e006e}\u{e0067}|\u{e0073}\u{e0063}\u{e0074}|\u{e0077}\u{e006c}\u{e0073})\u{e007f}`,
  // Variants of Chinese characters in Japanese names.
  String.raw`\p{Ideographic}[\u{e0100}-\u{e01ef}]`,
];

const DRAWN_OR_HIDDEN = new RegExp(`(${DRAWN.join('|')})|${HIDDEN.source}`, 'gu');

/**
 * Makes hidden characters visible in a text that the user approves, which could otherwise differ from what is on
 * screen. Emoji and scripts that need such characters stay as they are, so it suits commands and prose alike.
 */
export function revealHidden(text: string): string {
  if (!HIDDEN.test(text)) return text;
  return text.replace(DRAWN_OR_HIDDEN, (_found, drawn: string | undefined) => drawn ?? '\ufffd');
}
