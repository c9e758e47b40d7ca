import { lateScreen } from './components/shell/lateScreen';

/**
 * The router's list of route files in the finished web build. The router reads layouts synchronously, so they and the
 * home are in the first load; every other route is fetched when it is opened.
 */
const atOnce = require.context('./app', true, /(\/_layout|^\.\/\(app\)\/index)\.tsx$/, 'sync');
const later = require.context('./app', true, /\.tsx$/, 'lazy');

const fetchLater = (file) => later(file).catch(() => ({ default: lateScreen(() => later(file)) }));

export const ctx = Object.assign((file) => (atOnce.keys().includes(file) ? atOnce(file) : fetchLater(file)), {
  keys: later.keys,
});
