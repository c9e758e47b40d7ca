/**
 * The router's list of route files in the finished web build. The router reads layouts synchronously, so they and the
 * home are in the first load; every other route is fetched when it is opened.
 */
const atOnce = require.context('./app', true, /(\/_layout|^\.\/\(app\)\/index)\.tsx$/, 'sync');
const later = require.context('./app', true, /\.tsx$/, 'lazy');

export const ctx = Object.assign((file) => (atOnce.keys().includes(file) ? atOnce : later)(file), {
  keys: later.keys,
});
