/** How much of a transcript the app loads, keeps and folds. */

/** Rows that one page shows; also how far a window that follows live messages may outgrow its limit. */
export const TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE = 50;
/** Rows that stay in memory for each open transcript. */
export const TIMELINE_MAX_VISIBLE_ROWS = 100;
/** A longer run of working steps is cut into several groups. */
export const TIMELINE_FOLD_MEMBER_LIMIT = 200;

/** A load that has gathered this many records stops, even if its page is still short of rows. */
export const TIMELINE_RAW_ROW_SOFT_CEILING = 2000;

export const TOOL_GROUP_DETAIL_IDLE_TTL_MS = 60_000;
export const TOOL_GROUP_DETAIL_ROW_CACHE_LIMIT = 1600;
export const TOOL_GROUP_DETAIL_CACHE_BYTE_LIMIT = 8 * 1024 * 1024;
export const TOOL_GROUP_DETAIL_ENTRY_BYTE_LIMIT = 2 * 1024 * 1024;

/** All resident rows stay mounted: rows of unknown height that come and go make the list jump. */
export const CHAT_LIST_DISABLE_VIRTUALIZATION = true;
export const CHAT_LIST_NATIVE_MAX_RENDER_BATCH = 8;
/** In viewport heights. */
export const CHAT_LIST_NATIVE_WINDOW_SIZE = 5;
export const CHAT_LIST_WEB_DISABLE_VIRTUALIZATION = true;
export const CHAT_LIST_WEB_MAX_RENDER_BATCH = 100;

export const AUTO_LOAD_OLDER_COOLDOWN_MS = 800;
/** The reader must get this far from the top, by the larger of the two, before another page loads by itself. */
export const AUTO_LOAD_OLDER_REARM_VIEWPORTS = 1;
export const AUTO_LOAD_OLDER_REARM_MIN_PX = 200;

export const USER_TEXT_COLLAPSE_THRESHOLD_PX = 360;
export const USER_TEXT_COLLAPSED_HEIGHT_PX = 280;
/** A longer message starts folded, before it is measured. */
export const USER_TEXT_PRECOLLAPSE_CHARS = 4000;
export const AUTO_COLLAPSE_DEFAULT_THRESHOLD_PX = 360;
/** Fold choices and measured heights that are remembered. */
export const FOLD_OVERRIDE_LIMIT = 500;

export const TOOL_CARD_TIP_ROW_HEIGHT = 24;
export const TOOL_CARD_TIP_LINE_HEIGHT = 16;
export const THINKING_AUTO_OPEN_MAX_CHARS = 4000;
