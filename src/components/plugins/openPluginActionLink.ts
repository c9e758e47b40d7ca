/** Runs the action of a host plugin that a link asks for, and opens what the plugin answers. */
import { router } from 'expo-router';
import { showToast } from '@/components/ui/toast/toast';
import { Modal } from '@/modal';
import { openWithOs } from '@/platform/openWithOs';
import { platformName } from '@/platform/runningApp';
import { isMachineThisComputer } from '@/sync/daemonTransport';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { askMachine } from '@/sync/ops/envelope';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { currentRoute } from '@/utils/currentRoute';
import { errorText } from '@/utils/errorText';
import { isOpenableByPlugins, linkScheme } from '@/utils/externalLinks';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { asJsonObject } from '@/utils/json';
import { type PluginActionLink, pluginInAppRoute, pluginOpenFallbackUrls } from '@/utils/pluginActionLink';
import { frontendLog, type LogLevel } from '@/utils/tauri';

const ANSWER_TIMEOUT_MS = 15_000;
const CONNECTING_TOAST_MS = 3000;
const COMPLETED_TOAST_MS = 2000;

const running = new InflightDedupe<void>();

/** Never fails: the user sees what went wrong. Any page can hand over a link `fromOutside`, so the user is asked first. */
export async function openPluginActionLink(link: PluginActionLink, fromOutside: boolean): Promise<void> {
  const { machineId, pluginId, action, params } = link;
  if (fromOutside) {
    const machine = storage.getState().machines.get(machineId);
    const question = t('i18nOther.pluginActionQuestion', {
      action,
      plugin: pluginId,
      machine: machine ? getMachineDisplayName(machine) : machineId,
    });
    // A destructive dialog focuses "Cancel": someone who is typing when it opens must not agree by pressing Enter.
    const options = { destructive: true };
    if (!(await Modal.confirm(t('i18nOther.pluginActionTitle'), question, options))) return;
  }
  const key = `${machineId}/${pluginId}/${action}/${JSON.stringify(params)}`;
  if (running.has(key)) {
    log(`${pluginId}/${action} already in flight; ignoring repeat tap`);
    showToast({ type: 'progress', title: t('i18nFinal.threadWorking'), durationMs: CONNECTING_TOAST_MS });
    return;
  }
  log(`tap ${pluginId}/${action} machine=${machineId}`);
  showToast({
    type: 'progress',
    title: t('i18nOther.computerConnecting'),
    durationMs: CONNECTING_TOAST_MS,
  });
  await running.run(key, () => run(link));
}

async function run({ machineId, pluginId, action, params }: PluginActionLink): Promise<void> {
  const name = `${pluginId}/${action}`;
  const alert = (message: string) => Modal.alert(t('i18nOther.pluginFailed'), message);
  const place = currentRoute();
  let isLate = false;
  const timer = setTimeout(() => {
    isLate = true;
    log(`${name} still runs`);
    const seconds = ANSWER_TIMEOUT_MS / 1000;
    Modal.alert(t('i18nFinal.threadWorking'), t('i18nOther.pluginTimeout', { seconds }));
  }, ANSWER_TIMEOUT_MS);
  let answer: Awaited<ReturnType<typeof askMachine>>;
  try {
    const tappedOn = (await isMachineThisComputer(machineId)) ? 'local' : 'remote';
    const request = { pluginId, method: action, params: { ...params, context: { tappedOn } } };
    answer = await askMachine(machineId, 'plugin-rpc', request);
  } catch (error) {
    log(`${name} failed: ${errorText(error)}`, 'warn');
    alert(t('i18nOther.computerNoResponse', { error: failureWords(error) }));
    return;
  } finally {
    clearTimeout(timer);
  }
  if (answer.success !== true) {
    log(`${name} rejected: ${answer.error || '(no result)'}`, 'warn');
    alert(answer.error || t('i18nOther.pluginNoResult'));
    return;
  }

  const hasLeft = isLate && currentRoute() !== place;
  const { inAppRoute, openUrl, openFallbackUrls, openFailedMessage } = hasLeft
    ? {}
    : asJsonObject(answer.data);
  const route = pluginInAppRoute(inAppRoute);
  if (route) {
    log(`${name} ok inAppRoute=${route.split('?')[0]}`);
    router.push(route);
    return;
  }
  // The rest of the URL may contain a secret.
  log(`${name} ok openUrl=${typeof openUrl === 'string' ? openUrl.split(':')[0] : 'none'}`);
  if (typeof openUrl !== 'string' || !openUrl) {
    showToast({ title: t('i18nOther.completed'), durationMs: COMPLETED_TOAST_MS });
    return;
  }
  if (await opens(openUrl, 'open')) return;
  for (const url of pluginOpenFallbackUrls(openFallbackUrls, platformName())) {
    if (await opens(url, 'fallback')) return;
  }
  const explanation = typeof openFailedMessage === 'string' && openFailedMessage;
  Modal.alert(t('i18nOther.linkOpenFailed'), explanation || openUrl);
}

async function opens(url: string, attempt: string): Promise<boolean> {
  try {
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
