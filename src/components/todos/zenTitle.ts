/** A name, and so the same in every language. */
export const ZEN_TITLE = 'Zen';
