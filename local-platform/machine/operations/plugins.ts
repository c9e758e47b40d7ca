/** Host plugins. Some are ready for use, others still have to be installed, turned on or connected. */
import { z } from 'zod';
import { SIGN_IN_VENDOR } from '../subscriptions';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/** The events in the agent's work to which plugins can add hooks. */
const HOOK_POINTS = [
  { event: 'SessionStart', blockable: false, emitted: true },
  { event: 'SessionEnd', blockable: false, emitted: true },
  { event: 'UserPromptSubmit', blockable: true, emitted: true },
  { event: 'Stop', blockable: true, emitted: true },
  { event: 'StopFailure', blockable: false, emitted: false },
  { event: 'PreToolUse', blockable: true, emitted: true },
  { event: 'PostToolUse', blockable: false, emitted: true },
  { event: 'PostToolUseFailure', blockable: false, emitted: false },
  { event: 'SubagentStart', blockable: false, emitted: true },
  { event: 'SubagentStop', blockable: true, emitted: true },
  { event: 'PreCompact', blockable: false, emitted: false },
  { event: 'PostCompact', blockable: false, emitted: false },
  { event: 'PermissionRequest', blockable: true, emitted: true },
  // Clients that are older than the machine have no text for this event.
  { event: 'ConfigChange', blockable: false, emitted: false },
];

/** These hooks run while their plugin is installed and turned on. */
const HOOKS = [
  { event: 'Stop', pluginId: 'norvo.memory', handlerType: 'agent', handlerDetail: 'note-taker' },
  {
    event: 'PreCompact',
    pluginId: 'norvo.memory',
    handlerType: 'command',
    matcher: 'auto',
    handlerDetail: 'node memory/save.js --before-compaction',
  },
  {
    event: 'PreToolUse',
    pluginId: 'frost-guard',
    handlerType: 'prompt',
    matcher: 'Bash|Write',
    handlerDetail: 'Is a bed left open to the frost by this?',
  },
  { event: 'PreToolUse', pluginId: 'neighbours', handlerType: 'webhook', matcher: 'Write' },
];

const INBOX = [
  {
    id: 'today',
    pluginId: '',
    title: 'What is there to do today?',
    description: 'The agent looks at the garden and makes a list.',
    icon: 'sunny-outline',
    prompt: 'Make a plan for today.',
  },
];

const ofPlugin = z.object({ pluginId: z.string() });

/**
 * sha256 is optional here so that an archive without one gets past the check of the parameters and
 * is refused with a plain answer by install-host-plugin-from-artifacts.
 */
const artifactSchema = z.object({ platform: z.string(), archiveUrl: z.url(), sha256: z.string().optional() });

/**
 * plugins holds the state of the plugins, and the operations that change it address a plugin by
 * its id. Only a sign-in reaches further, into subscriptions. An expected refusal is answered as
 * success false with an error, while an exception from plugins or fetch goes through to the
 * caller.
 */
export const pluginOperations = ({ plugins, subscriptions }: MachineParts): Operations => ({
  'list-host-plugins': operation(NO_PARAMS, () => ({ success: true, plugins: plugins.list() })),

  'list-host-plugin-recommendations': operation(NO_PARAMS, () => ({ success: true, recommendations: INBOX })),

  'get-host-plugin-page': operation(ofPlugin.extend({ page: z.string() }), ({ pluginId, page }) => {
    // A missing page and a page with empty text are answered alike, with an error.
    const html = plugins.page(pluginId, page);
    return html ? { success: true, data: { html } } : { success: false, error: `There is no page ${page}.` };
  }),

  // A real host would let the page in its browser pane call the plugin from now on.
  'start-plugin-page-bridge': operation(ofPlugin, ({ pluginId }) => {
    plugins.find(pluginId);
    return { success: true };
  }),
  'stop-plugin-page-bridge': operation(z.object({ sessionId: z.string() }), () => ({ success: true })),

  'list-hook-points': operation(NO_PARAMS, () => ({
    success: true,
    events: HOOK_POINTS.map((point) => ({
      ...point,
      hooks: HOOKS.filter(({ event }) => event === point.event).map(({ event: _, ...hook }) => {
        // Hooks of a plugin that is turned off are listed too, with pluginEnabled false. The
        // plugin is looked up on each call, so the answer follows its present state. PreToolUse
        // gets two entries, from frost-guard and neighbours, without the event, which the
        // surrounding entry already names.
        const { name, enabled } = plugins.find(hook.pluginId);
        return { ...hook, pluginName: name, pluginEnabled: enabled };
      }),
    })),
  })),

  'set-host-plugin-enabled': operation(ofPlugin.extend({ enabled: z.boolean() }), ({ pluginId, enabled }) => {
    plugins.change(pluginId, { enabled });
    return { success: true, plugin: plugins.find(pluginId) };
  }),

  'install-host-plugin-from-artifacts': operation(
    ofPlugin.extend({ version: z.string(), artifacts: z.array(artifactSchema) }),
    async ({ pluginId, version, artifacts }) => {
      // Only an archive for the platform 'all' is considered. If there are several, the first one
      // counts; a list with none ends in the refusal below.
      const artifact = artifacts.find(({ platform }) => platform === 'all');
      if (!artifact) return { success: false, error: 'There is no archive for this computer.' };
      // Refused before the download, so nothing is fetched for an archive without a checksum.
      if (!artifact.sha256) return { success: false, error: 'Nobody vouches for this archive.' };
      const archive = await (await fetch(artifact.archiveUrl)).arrayBuffer();
      // The whole archive is in memory by now, and install gets the checksum along with the bytes.
      // An exception here or in fetch keeps success from being reported.
      plugins.install(pluginId, Buffer.from(archive), artifact.sha256);
      return { success: true, version };
    },
  ),

  'uninstall-host-plugin-package': operation(ofPlugin, ({ pluginId }) => {
    plugins.uninstall(pluginId);
    return { success: true };
  }),

  /** There is no real account to sign in to, so the sign-in completes at once. */
  'start-host-plugin-auth': operation(ofPlugin, ({ pluginId }) => {
    plugins.change(pluginId, { connected: true });
    // The sign-in vendor is a plugin and a subscription under the same name, so both are told.
    // models.ts offers the models of a subscription only while subscriptions.connected() names its
    // vendor.
    if (pluginId === SIGN_IN_VENDOR) subscriptions.signInOnComputer();
    return { success: true };
  }),

  'check-host-plugin-auth-status': operation(ofPlugin, ({ pluginId }) => {
    // status and authenticated both come from connected, so they can't disagree; reachable is
    // fixed.
    const { installed, enabled, connected } = plugins.find(pluginId);
    const status = connected ? 'connected' : 'disconnected';
    return { success: true, status, installed, enabled, authenticated: connected, reachable: true };
  }),
});
