/** How much of a transcript the app loads, keeps and folds. */

/** Rows that one page shows; also how far a window that follows live messages may outgrow its limit. */
export const TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE = 50;
/** Rows that stay in memory for each open transcript. */
export const TIMELINE_MAX_VISIBLE_ROWS = 100;
/** A longer run of working steps is cut into several groups. */
export const TIMELINE_FOLD_MEMBER_LIMIT = 200;

/** From here on a load stops gathering, even when its page is still short of rows. */
export const TIMELINE_RAW_ROW_SOFT_CEILING = 2000;

export const TOOL_GROUP_DETAIL_IDLE_TTL_MS = 60_000;
export const TOOL_GROUP_DETAIL_ROW_CACHE_LIMIT = 1600;
export const TOOL_GROUP_DETAIL_CACHE_BYTE_LIMIT = 8 * 1024 * 1024;
export const TOOL_GROUP_DETAIL_ENTRY_BYTE_LIMIT = 2 * 1024 * 1024;
