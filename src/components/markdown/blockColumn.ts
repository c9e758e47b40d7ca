/**
 * The style of a column that may grow long. A browser that lays it out as a flexible box measures every child again
 * whenever one of them changes. Its children must be views without margins, since those would collapse.
 */
export const blockColumn = { _web: { display: 'block' } } as const;
