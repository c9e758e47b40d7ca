/** What a daemon lists when it keeps the work items of personas. */
export const WORK_ITEMS_CAPABILITY = 'wobba.work-items.v1';
