/** A product name, which is the same in every language. */
export const ZEN_TITLE = 'Zen';
