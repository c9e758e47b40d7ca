import { ui } from '@/theme/sizeTokens';

/** The margin above and below most blocks. */
export const BLOCK_MARGIN = ui.space[2];

/**
 * The style of a column that may grow long. A browser that lays it out as a flexible box measures every child again
 * whenever one of them changes. Its children must be views without margins, since those would collapse.
 */
export const blockColumn = { _web: { display: 'block' } } as const;
