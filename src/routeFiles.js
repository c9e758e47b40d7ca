import { lateScreen } from './components/shell/lateScreen';
import { startsOnHome } from './sync/engine/lazySync';
import { loadTexts } from './text';
import { firstScreen, firstScreenWaits } from './utils/firstScreen';
import { idleTask } from './utils/whenIdle';

/**
 * The router's list of route files in the finished web build. The home and the layouts around every page are in the first
 * load; every other route is fetched when it is opened.
 */
const atOnce = require.context('./app', true, /^\.\/(_layout|\(app\)\/(_layout|index))\.tsx$/, 'sync');
const later = require.context('./app', true, /\.tsx$/, 'lazy');

/** Pages that their screen opens without a network too. They follow once it stands. */
const COMPANIONS = new Map([['./(app)/zen/index.tsx', ['./(app)/zen/new.tsx', './(app)/zen/view.tsx']]]);

/** A screen appears with its texts. Those before the sign-in have theirs from the start. */
const withTexts = async (file) => {
  const endWait = firstScreenWaits();
  const [screen] = await Promise.all([later(file), startsOnHome() && loadTexts('pages')]).finally(endWait);
  idleTask(() => {
    // One that can't be had now is fetched when it is opened.
    for (const companion of COMPANIONS.get(file) ?? []) later(companion).catch(() => {});
  });
  return screen;
};
const fetchLater = (file) => withTexts(file).catch(() => ({ default: lateScreen(() => withTexts(file)) }));

/** This layout comes with the home, so that it is there before a settings page can be opened. */
const SETTINGS_LAYOUT = './(app)/settings/_layout.tsx';
let settingsLayout;
const loadSettingsLayout = async () => {
  settingsLayout = await import(/* webpackChunkName: 'home' */ './app/(app)/settings/_layout');
  return settingsLayout;
};
(startsOnHome() ? loadSettingsLayout() : firstScreen().then(loadSettingsLayout)).catch(() => {});

const routeFile = (file) => {
  if (atOnce.keys().includes(file)) return atOnce(file);
  if (file !== SETTINGS_LAYOUT) return fetchLater(file);
  const load = () => loadSettingsLayout().catch(() => ({ default: lateScreen(loadSettingsLayout) }));
  // The router asks for every layout at the start, but only waits for one that it draws.
  // biome-ignore lint/suspicious/noThenProperty: A promise would have to begin at once.
  return settingsLayout ?? { then: (...handlers) => load().then(...handlers) };
};

export const ctx = Object.assign(routeFile, { keys: later.keys });
