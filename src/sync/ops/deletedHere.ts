/**
 * The ids of the conversations and personas that this window has asked to delete. The machine may tell of a deletion before
 * it answers.
 */
export const deletedHere = new Set<string>();
