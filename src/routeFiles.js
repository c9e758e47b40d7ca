import { lateScreen } from './components/shell/lateScreen';
import { firstScreenWaits } from './utils/firstScreen';
import { idleTask } from './utils/whenIdle';

/**
 * The router's list of route files in the finished web build. The router reads layouts synchronously, so they and the
 * home are in the first load; every other route is fetched when it is opened.
 */
const atOnce = require.context('./app', true, /(\/_layout|^\.\/\(app\)\/index)\.tsx$/, 'sync');
const later = require.context('./app', true, /\.tsx$/, 'lazy');

/** Pages that their screen opens without a network too. They follow once it stands. */
const COMPANIONS = new Map([['./(app)/zen/index.tsx', ['./(app)/zen/new.tsx', './(app)/zen/view.tsx']]]);

const fetchScreen = async (file) => {
  const endWait = firstScreenWaits();
  const screen = await later(file).finally(endWait);
  idleTask(() => {
    // One that can't be had now is fetched when it is opened.
    for (const companion of COMPANIONS.get(file) ?? []) later(companion).catch(() => {});
  });
  return screen;
};
const fetchLater = (file) =>
  fetchScreen(file).catch(() => ({ default: lateScreen(() => fetchScreen(file)) }));

export const ctx = Object.assign((file) => (atOnce.keys().includes(file) ? atOnce(file) : fetchLater(file)), {
  keys: later.keys,
});
