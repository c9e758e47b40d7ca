/** Texts of the views that show a persona's work by project. They are the same in every language. */
import type { ProgressWorkspace } from '@/sync/personas/workspaces/progressWorkspaces';

export const ALL_PROJECTS = '全部项目';
export const WORKSPACES_TITLE = '工作目录概览';
export const BACK_TO_ITEMS = '返回事务视图';
export const NO_WORKSPACES = '暂无操作过的外部工作目录';

type Counts = Pick<ProgressWorkspace, 'activeCount' | 'totalCount' | 'mainTouch'>;

/** If there are no other records, the main conversation's own work counts as one. */
export function recordCount({ totalCount, mainTouch }: Omit<Counts, 'activeCount'>): number {
  return totalCount || (mainTouch ? 1 : 0);
}

export function countsLine(workspace: Counts): string {
  const total = `共 ${recordCount(workspace)} 项记录`;
  return workspace.activeCount > 0 ? `${workspace.activeCount} 项进行中 · ${total}` : total;
}

export function mainTouchLine({ lastFile }: NonNullable<ProgressWorkspace['mainTouch']>): string {
  return lastFile ? `主对话直接操作 · 最近更新 ${lastFile}` : '主对话直接在此目录操作';
}
