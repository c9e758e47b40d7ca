/** Host plugins: some work, and others still have to be installed, turned on or connected. */
import { createHash } from 'node:crypto';
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/** Where it differs from how the plugin came. */
type PluginState = { installed?: boolean; enabled?: boolean; connected?: boolean };

const PLUGINS = [
  {
    id: 'norvo.memory',
    name: 'Norvo Wiki Memory',
    description: 'Keeps what the agent has learned as a wiki.',
    icon: 'library-outline',
    color: '#8E7CFF',
    enabled: true,
    recommendations: [
      {
        id: 'norvo-memory-dream',
        title: 'Sort the memory',
        description: 'Turns the notes of the last days into pages.',
        icon: 'sparkles-outline',
        prompt: 'Remember that the beans are in the north bed.',
      },
    ],
    messageActions: [
      {
        id: 'remember',
        title: 'Remember this',
        icon: 'bookmark-outline',
        successIcon: 'checkmark',
        rpc: 'remember',
      },
    ],
  },
  {
    id: 'frost-guard',
    name: 'Frost Guard',
    description: 'Reads the forecast and warns before a cold night.',
    icon: 'moon-outline',
    color: '#38BDF8',
    enabled: false,
    recommendations: [
      {
        id: 'tonight',
        title: 'Will it freeze tonight?',
        description: 'Looks at the forecast for your beds.',
        icon: 'moon-outline',
        prompt: 'Run a search for frost tonight.',
        starterWhenUnavailable: true,
      },
    ],
  },
  {
    id: 'garden-calendar',
    name: 'Garden Calendar',
    description: 'Puts sowing and harvest into your calendar.',
    icon: 'calendar-outline',
    color: '#F97316',
    enabled: false,
    installed: false,
    package: { indexUrl: '/v1/plugins/garden-calendar/index' },
    auth: { mode: 'terminal', command: 'calendar login' },
    recommendations: [
      {
        id: 'season',
        title: 'Plan the season',
        description: 'Finds a day for every bed.',
        icon: 'calendar-outline',
        prompt: 'Make a plan for the season.',
        starterWhenUnavailable: true,
      },
    ],
  },
  {
    id: 'neighbours',
    name: 'Neighbours',
    description: 'Asks the gardens around for seeds and tools.',
    icon: 'people-outline',
    color: '#22C55E',
    enabled: true,
    auth: { mode: 'agent', command: 'neighbours connect', connectRecommendation: 'connect' },
    recommendations: [
      {
        id: 'connect',
        title: 'Ask the neighbours',
        description: 'Who has a long ladder to lend?',
        icon: 'people-outline',
        prompt: 'Help me to connect the neighbours, step by step.',
      },
    ],
    composerActions: [
      {
        id: 'map',
        title: 'Map of the gardens',
        event: { type: 'openUrl', url: 'https://norvo.example/gardens' },
      },
    ],
  },
];

/** The moments in the agent's work at which plugins may step in. */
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
  // Clients that are older than the machine have no words for this one.
  { event: 'ConfigChange', blockable: false, emitted: false },
];

/** They work while their plugin is installed and turned on. */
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
const stateKey = (pluginId: string) => `machine/plugin/${pluginId}`;

export const pluginOperations = ({ store }: MachineParts): Operations => {
  const change = (pluginId: string, state: PluginState) =>
    store.set(stateKey(pluginId), { ...store.get<PluginState>(stateKey(pluginId)), ...state });

  const plugins = () =>
    PLUGINS.map((plugin) => {
      const { connected = false, ...state } = store.get<PluginState>(stateKey(plugin.id)) ?? {};
      const now = { installed: true, ...plugin, ...state };
      const waits = !!now.auth && !connected;
      return { ...now, connected, status: now.enabled ? (waits ? 'needs_config' : 'enabled') : 'disabled' };
    });
  const find = (pluginId: string) => plugins().find(({ id }) => id === pluginId);
  const unknown = (pluginId: string) => ({ success: false, error: `There is no plugin ${pluginId}.` });

  return {
    'list-host-plugins': operation(NO_PARAMS, () => ({ success: true, plugins: plugins() })),

    'list-host-plugin-recommendations': operation(NO_PARAMS, () => ({
      success: true,
      recommendations: INBOX,
    })),

    'list-hook-points': operation(NO_PARAMS, () => ({
      success: true,
      events: HOOK_POINTS.map((point) => ({
        ...point,
        hooks: HOOKS.filter(({ event }) => event === point.event).map(({ event: _, ...hook }) => {
          const { name = hook.pluginId, enabled = false } = find(hook.pluginId) ?? {};
          return { ...hook, pluginName: name, pluginEnabled: enabled };
        }),
      })),
    })),

    'set-host-plugin-enabled': operation(
      ofPlugin.extend({ enabled: z.boolean() }),
      ({ pluginId, enabled }) => {
        if (!find(pluginId)) return unknown(pluginId);
        change(pluginId, { enabled });
        return { success: true, plugin: find(pluginId) };
      },
    ),

    'install-host-plugin-from-artifacts': operation(
      ofPlugin.extend({
        version: z.string(),
        artifacts: z.array(z.object({ archiveUrl: z.url(), sha256: z.string() })).min(1),
      }),
      async ({ pluginId, version, artifacts: [artifact] }) => {
        if (!find(pluginId) || !artifact) return unknown(pluginId);
        const archive = Buffer.from(await (await fetch(artifact.archiveUrl)).arrayBuffer());
        if (createHash('sha256').update(archive).digest('hex') !== artifact.sha256) {
          return { success: false, error: 'The archive is damaged.' };
        }
        change(pluginId, { installed: true, enabled: true });
        return { success: true, version };
      },
    ),

    /** There is nobody to sign in to, so it is done at once. */
    'start-host-plugin-auth': operation(ofPlugin, ({ pluginId }) => {
      if (!find(pluginId)) return unknown(pluginId);
      change(pluginId, { connected: true });
      return { success: true };
    }),

    'check-host-plugin-auth-status': operation(ofPlugin, ({ pluginId }) => {
      const plugin = find(pluginId);
      if (!plugin) return unknown(pluginId);
      const { installed, enabled, connected } = plugin;
      const status = connected ? 'connected' : 'disconnected';
      return { success: true, status, installed, enabled, authenticated: connected, reachable: true };
    }),
  };
};
