import { expect, test } from 'vitest';
import { ko } from '.';

test.each([
  [ko.updateBanner.desktopUpdateSubtitle({ version: '' }), '새 데스크톱 버전을 설치할 준비가 되었습니다'],
  [
    ko.updateBanner.forceNativeBody({ version: '' }),
    '이 버전은 더 이상 지원되지 않습니다. 계속하려면 업데이트하세요.',
  ],
  [
    ko.updateBanner.forceNativeBody({ version: '3.0.0' }),
    '이 버전은 더 이상 지원되지 않습니다. 계속하려면 버전 3.0.0 이상을 설치하세요.',
  ],
  [ko.settingsScheduledTasks.scheduleRecurring({ interval: '30분', anchor: '' }), '반복: 30분마다'],
  [
    ko.settingsScheduledTasks.scheduleRecurring({ interval: '30분', anchor: '09:00' }),
    '반복: 30분마다 (기준: 09:00)',
  ],
  [ko.browser.tabsSuspended({ label: '뉴스', count: 1 }), '뉴스이(가) 유휴 상태에서 닫힘'],
  [ko.browser.tabsSuspended({ label: '뉴스', count: 5 }), '뉴스이(가) 유휴 상태에서 닫힘 (+4)'],
  [ko.site.failedWithExitCode({ code: 0 }), '실패 (종료 코드 0)'],
  [ko.site.failedWithExitCode({}), '실패'],
  [ko.server.regionAndServer, 'Region & Server'],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});
