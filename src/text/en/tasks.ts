/** Work items, flows and schedules. */
import type { TextParams } from '../textTable';

export const tasks = {
  wobbaTask: {
    menu: 'New task',
    chooseProject: 'Choose a project',
    wobbaFolder: 'This Wobba',
    failedTitle: "Couldn't create the task",
  },
  orchestration: {
    iteration: ({ current, max }: TextParams<'current' | 'max'>) => `Iteration ${current}/${max}`,
    completedCount: ({ count, total }: TextParams<'count' | 'total'>) => `${count}/${total} completed`,
    runningCount: ({ count }: TextParams<'count'>) => `${count} running`,
    failedCount: ({ count }: TextParams<'count'>) => `${count} failed`,
  },
  settingsScheduledTasks: {
    confirm: 'Confirm',
    title: 'Scheduled tasks',
    enable: 'Resume',
    disable: 'Pause',
    runNow: 'Run now',
    runNowFailed: ({ error }: TextParams<'error'>) => `Could not run it now: ${error}`,
    ok: 'OK',
    scheduleCron: ({ expr }: TextParams<'expr'>) => `Cron: ${expr}`,
    cronPlaceholder: '* * * * *',
    runAtIsoPlaceholder: '2026-03-01T09:00:00',
  },
};
