import { expect, test } from 'vitest';
import { zhHant } from '.';

const { inbox, settingsScheduledTasks, settingsSweep, site, updateBanner } = zhHant;

test.each([
  [inbox.sourceNextPollHint({ minutes: -1 }), '下次輪詢即將開始'],
  [inbox.sourceNextPollHint({ minutes: 1 }), '約 1 分鐘後下次輪詢'],
  [settingsScheduledTasks.scheduleRecurring({ interval: '2 小時', anchor: '' }), '週期執行：每 2 小時'],
  [
    settingsScheduledTasks.scheduleRecurring({ interval: '2 小時', anchor: '09:00' }),
    '週期執行：每 2 小時（錨點：09:00）',
  ],
  [settingsSweep.editingAppearance({ appearance: '淺色', switchable: false }), '目前正在編輯「淺色」外觀。'],
  [updateBanner.forceNativeBody({ version: '' }), '當前版本已停止支持，請更新後繼續使用。'],
  [updateBanner.desktopUpdateSubtitle({ version: '' }), '新版本已就緒，點擊下載'],
  [site.failedWithExitCode({ code: 0 }), '失敗（結束代碼 0）'],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});
