/** Runs the action of a host plugin that a link asks for, and opens what the plugin answers. */
import { router } from 'expo-router';
import { showToast } from '@/components/ui/toast/toast';
import { Modal } from '@/modal';
import { openWithOs } from '@/platform/openWithOs';
import { platformName } from '@/platform/runningApp';
import { isMachineThisComputer } from '@/sync/daemonTransport';
import { askMachine } from '@/sync/ops/envelope';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { errorText } from '@/utils/errorText';
import { isOpenableByPlugins, linkScheme } from '@/utils/externalLinks';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { asJsonObject } from '@/utils/json';
import { frontendLog, type LogLevel } from '@/utils/tauri';
import { notePlace } from './notePlace';
import { type PluginActionLink, pluginInAppRoute, pluginOpenFallbackUrls } from './pluginActionLink';

/**
 * After this time the user is told that the action still runs. The call isn't cancelled, and a
 * later answer is handled as usual.
 */
const ANSWER_TIMEOUT_MS = 15_000;
const CONNECTING_TOAST_MS = 3000;
const COMPLETED_TOAST_MS = 2000;

/**
 * Shared by all callers, so a link tapped in two places counts as one action while it runs.
 */
const running = new InflightDedupe<void>();

/**
 * Never fails: the user sees what went wrong. Asks first, since the words of a link say nothing of what it does. Any page
 * can hand over a link `fromOutside`.
 */
export async function openPluginActionLink(link: PluginActionLink, fromOutside: boolean): Promise<void> {
  const { machineId, pluginId, action, params } = link;
  // For example `m/p/go/{"a":1}`. Other params make another key, so the same action may run twice
  // at once with different values.
  const key = `${machineId}/${pluginId}/${action}/${JSON.stringify(params)}`;
  if (running.has(key)) {
    log(`${pluginId}/${action} already in flight; ignoring repeat tap`);
    showToast({ type: 'progress', title: t('i18nFinal.threadWorking'), durationMs: CONNECTING_TOAST_MS });
    return;
  }
  // Nothing has been sent at this point. If asking failed, `isAllowed` has already told the user.
  if (!(await isAllowed(link, fromOutside))) return;
  log(`tap ${pluginId}/${action} machine=${machineId}`);
  showToast({
    type: 'progress',
    title: t('i18nOther.computerConnecting'),
    durationMs: CONNECTING_TOAST_MS,
  });
  await running.run(key, () => run(link));
}

/**
 * Takes `context` out of what the user is asked about, since `run` replaces it and the link's
 * value has no effect.
 */
async function isAllowed(
  { machineId, pluginId, action, params: { context: _replaced, ...values } }: PluginActionLink,
  isOutside: boolean,
): Promise<boolean> {
  // Covers the import as well: if the dialog can't be loaded, the action counts as refused.
  try {
    // The home loads this module, and no dialog.
    const { askMachineCall } = await import('@/components/ui/request/askMachineCall');
    // Without `await`, a rejection would pass by the `catch` and reach the caller.
    return await askMachineCall({ machineId, pluginId, name: action, values }, { isOutside });
  } catch (error) {
    log(`${pluginId}/${action} was not asked about: ${errorText(error)}`, 'warn');
    Modal.alert(t('i18nOther.pluginFailed'), failureWords(error));
    return false;
  }
}

/**
 * Sends the action to the machine and handles one result: an error alert, a route, a URL or a
 * toast.
 */
async function run({ machineId, pluginId, action, params }: PluginActionLink): Promise<void> {
  const name = `${pluginId}/${action}`;
  const alert = (message: string) => Modal.alert(t('i18nOther.pluginFailed'), message);
  // Has to be noted before the first wait, or a move during it would go unnoticed.
  const isHere = notePlace();
  const timer = setTimeout(() => {
    log(`${name} still runs`);
    const seconds = ANSWER_TIMEOUT_MS / 1000;
    Modal.alert(t('i18nFinal.threadWorking'), t('i18nOther.pluginTimeout', { seconds }));
  }, ANSWER_TIMEOUT_MS);
  let answer: Awaited<ReturnType<typeof askMachine>>;
  try {
    const tappedOn = (await isMachineThisComputer(machineId)) ? 'local' : 'remote';
    // `context` comes last so that it overrides one from the link: `{ a: 1, context: 'forged' }`
    // becomes `{ a: 1, context: { tappedOn: 'local' } }`.
    const request = { pluginId, method: action, params: { ...params, context: { tappedOn } } };
    answer = await askMachine(machineId, 'plugin-rpc', request);
  } catch (error) {
    log(`${name} failed: ${errorText(error)}`, 'warn');
    alert(t('i18nOther.computerNoResponse', { error: failureWords(error) }));
    return;
  } finally {
    // Runs after an answer and after an error, so the notice can't appear once the outcome is
    // known.
    clearTimeout(timer);
  }
  if (answer.success !== true) {
    log(`${name} rejected: ${answer.error || '(no result)'}`, 'warn');
    alert(answer.error || t('i18nOther.pluginNoResult'));
    return;
  }

  // If the user has moved on, all four are undefined. The code then falls through to the
  // "completed" toast and opens nothing over what they do now.
  const { inAppRoute, openUrl, openFallbackUrls, openFailedMessage } = isHere()
    ? asJsonObject(answer.data)
    : {};
  const route = pluginInAppRoute(inAppRoute);
  if (route) {
    // The query is cut off: `/a?x=1` is logged as `/a`.
    log(`${name} ok inAppRoute=${route.split('?')[0]}`);
    router.push(route);
    return;
  }
  // The rest of the URL may contain a secret.
  log(`${name} ok openUrl=${typeof openUrl === 'string' ? openUrl.split(':')[0] : 'none'}`);
  // A plugin needn't ask for anything to be opened; success alone is a complete answer.
  if (typeof openUrl !== 'string' || !openUrl) {
    showToast({ title: t('i18nOther.completed'), durationMs: COMPLETED_TOAST_MS });
    return;
  }
  if (await opens(openUrl, 'open')) return;
  // Tried in order, and the first one that opens ends the run.
  for (const url of pluginOpenFallbackUrls(openFallbackUrls, platformName())) {
    if (await opens(url, 'fallback')) return;
  }
  // A missing or empty message becomes false or empty, and the alert shows the URL itself.
  const explanation = typeof openFailedMessage === 'string' && openFailedMessage;
  Modal.alert(t('i18nOther.linkOpenFailed'), explanation || openUrl);
}

/**
 * Turns each failure into false, so that the caller can go on to the next URL.
 */
async function opens(url: string, attempt: string): Promise<boolean> {
  try {
    // Thrown into the `catch` below, so a refused URL is logged and passed over like one that no
    // app could open.
    if (!isOpenableByPlugins(url)) throw new Error('not for plugins to open');
    await openWithOs(url);
    return true;
  } catch (error) {
    log(`${attempt} ${linkScheme(url)}: failed: ${errorText(error)}`, 'warn');
    return false;
  }
}

function log(message: string, level?: LogLevel): void {
  frontendLog(`[plugin-action] ${message}`, level);
}
