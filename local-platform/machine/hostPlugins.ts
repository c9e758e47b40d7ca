/** The machine's host plugins: those that came with it, and those that were installed from archives. */
import { createHash } from 'node:crypto';
import { runInNewContext } from 'node:vm';
import { z } from 'zod';
import { OperationError, type RecordStore } from '../contract';
import { READY_VENDOR } from './subscriptions';

/** The differences from the plugin's original state. */
type PluginState = {
  /**
   * When absent, list() falls back to the default in the plugin's entry.
   */
  enabled?: boolean;
  connected?: boolean;
  archive?: z.output<typeof archiveSchema>;
  /** Data that the plugin's methods have stored. */
  kept?: Record<string, unknown>;
};

type OwnPlugin = {
  id: string;
  name: string;
  enabled: boolean;
  installedVersion?: string;
} & Record<string, unknown>;

const archiveSchema = z.object({
  id: z.string(),
  version: z.string(),
  /** The plugin as clients see it. */
  plugin: z.looseObject({ name: z.string() }),
  /**
   * A JavaScript object with the plugin's methods. Each gets its parameters, and an object of stored data that it may
   * change.
   */
  code: z.string(),
  /** The HTML of its pages by their ids. */
  pages: z.record(z.string(), z.string()).default({}),
});

const METHOD_MAX_MS = 1000;
/**
 * Each plugin has one record, under this prefix and its id, such as machine/plugin/frost-guard.
 * list() finds installed archives by scanning the prefix.
 */
const STATE_KEY = 'machine/plugin/';

/**
 * These entries are defaults and stay unchanged: a PluginState from the store is laid over them in
 * list(). An entry with auth shows needs_config until its state says connected.
 */
const OWN_PLUGINS: readonly OwnPlugin[] = [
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
    // The catalogue offers a newer version.
    installedVersion: '1.0.0',
    name: 'Frost Guard',
    description: 'Reads the forecast and warns before a cold night.',
    icon: 'moon-outline',
    color: '#38BDF8',
    enabled: false,
    website: 'https://norvo.example/frost-guard',
    // A path on this machine, which an app elsewhere can't open as an address.
    termsUrl: '/usr/share/frost-guard/terms.html',
    secureInputForm: {
      title: 'Forecast service',
      description: 'The service gives every garden a key. Frost Guard keeps it on this computer.',
      buttonLabel: 'Enter the key',
      action: 'forecast-key',
      placeholder: 'Key of the forecast service',
    },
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
    id: 'neighbours',
    installedVersion: '1.0.0',
    name: 'Neighbours',
    description: 'Asks the gardens around for seeds and tools.',
    icon: 'people-outline',
    color: '#22C55E',
    enabled: true,
    auth: { mode: 'agent', command: 'neighbours connect', connectRecommendation: 'connect' },
    externalCli: { statusCommand: 'neighbours status' },
    messageSources: [
      { id: 'neighbours-board', name: 'Notice board', instantiation: 'listener', category: 'communication' },
    ],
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
  {
    id: 'mail-accounts',
    installedVersion: '1.0.0',
    name: 'Mail Accounts',
    description: 'Brings mail from any provider to your agents.',
    icon: 'mail-outline',
    color: '#0EA5E9',
    enabled: true,
    auth: { mode: 'terminal', command: 'mail login' },
  },
  {
    id: 'web-search',
    origin: 'builtin',
    name: 'Web Search',
    description: 'Lets your agents look things up.',
    icon: 'search-outline',
    color: '#6366F1',
    enabled: true,
  },
  {
    id: 'claude',
    origin: 'builtin',
    name: 'Claude subscription',
    description: 'Lets your agents use the models of your subscription.',
    icon: 'sparkles-outline',
    color: '#D97757',
    category: 'models',
    enabled: true,
    quota: { vendor: READY_VENDOR },
  },
];

/**
 * Holds nothing but the store and reads it anew on each call, so a new instance over the same
 * store continues where the last one stopped.
 */
export class HostPlugins {
  constructor(private readonly store: RecordStore) {}

  list() {
    // A record may hold only a switch or a connection; flatMap drops those without an archive.
    // Archives that upgrade a built-in plugin are left out too, or their id would be listed twice.
    const installed = this.store
      .entries<PluginState>(STATE_KEY)
      .flatMap(([, { archive }]) => archive ?? [])
      .filter(({ id }) => !OWN_PLUGINS.some((own) => own.id === id));
    // The id comes after the spread, so the archive's checked id wins over one inside its plugin
    // object.
    return [
      ...OWN_PLUGINS,
      ...installed.map(({ id, plugin }): OwnPlugin => ({ ...plugin, id, enabled: true })),
    ].map((plugin) => {
      const { connected = false, archive, enabled = plugin.enabled } = this.#state(plugin.id);
      const waits = !!plugin.auth && !connected;
      const installedVersion = archive?.version ?? plugin.installedVersion;
      // Being turned off outranks a missing connection. Untouched, neighbours is enabled and has
      // auth, so it gets needs_config; frost-guard gets disabled; web-search, which has no auth,
      // gets enabled.
      const status = enabled ? (waits ? 'needs_config' : 'enabled') : 'disabled';
      // The order decides who wins: an upgrade's fields replace those of the built-in entry, and
      // the computed values replace both.
      return { ...plugin, ...archive?.plugin, installed: true, installedVersion, enabled, connected, status };
    });
  }

  find(id: string) {
    const plugin = this.list().find((other) => other.id === id);
    if (!plugin) throw new OperationError(`There is no plugin ${id}.`);
    return plugin;
  }

  change(id: string, state: Omit<PluginState, 'archive'>): void {
    // Throws for an unknown id before anything is written, so that no record appears for a plugin
    // that doesn't exist.
    this.find(id);
    this.#write(id, state);
  }

  /** Replaces an older version, which may be turned off. An archive must have the announced checksum. */
  install(id: string, bytes: Buffer, sha256: string): void {
    // Compares the raw bytes before they are parsed, so a damaged archive leaves the stored state
    // alone. The digest is lowercase hex, and sha256 must be written the same way.
    if (createHash('sha256').update(bytes).digest('hex') !== sha256) {
      throw new OperationError('The archive is damaged.');
    }
    const archive = archiveSchema.parse(JSON.parse(bytes.toString()));
    // A matching checksum proves only that the bytes are the announced ones, not that they belong
    // to this id.
    if (archive.id !== id) throw new OperationError(`The archive holds ${archive.id}.`);
    // Writes the archive alone. The merge in #write keeps enabled, connected and kept, so an
    // upgrade loses neither the user's choice nor the plugin's data.
    this.#write(id, { archive });
  }

  /** Resets a plugin that came with the machine to its original state. */
  uninstall(id: string): void {
    this.find(id);
    // Drops the whole record, including the connection and the kept data. A built-in plugin falls
    // back to its entry; one that came only from an archive leaves the list.
    this.store.delete(STATE_KEY + id);
  }

  /** Undefined when no installed archive has this method. */
  call(id: string, method: string, params: Record<string, unknown>): { data: unknown } | undefined {
    const { archive, enabled = true, kept = {} } = this.#state(id);
    if (!archive || !enabled) return undefined;
    // The parentheses make the archive's object literal an expression instead of a block. Methods
    // change kept in place, and it returns beside their result. JSON would drop an undefined
    // result, hence the null. Methods must answer synchronously: a promise would be serialised as
    // an empty object.
    const script = `const methods = (${archive.code});
      const kept = JSON.parse(before);
      Object.hasOwn(methods, method)
        ? JSON.stringify({ data: methods[method](JSON.parse(params), kept) ?? null, kept })
        : ''`;
    // Parameters and data go in as JSON text and come back as JSON text, so the plugin works on
    // copies, and its changes count only once they are written back below.
    const globals = { method, params: JSON.stringify(params), before: JSON.stringify(kept) };
    // A method that throws or runs longer than the limit makes this line throw, before #write, so
    // the data stays as it was before the call.
    const answer = String(runInNewContext(script, globals, { timeout: METHOD_MAX_MS }));
    // The empty string stands for a missing method. A method that returns nothing still yields an
    // answer, with null as its data.
    if (!answer) return undefined;
    const { data, kept: after } = JSON.parse(answer);
    this.#write(id, { kept: after });
    return { data };
  }

  /** The HTML of a page. Undefined when there is no such page. */
  page(id: string, page: string): string | undefined {
    const { archive, enabled = true } = this.#state(id);
    return enabled ? archive?.pages[page] : undefined;
  }

  #state(id: string): PluginState {
    return this.store.get<PluginState>(STATE_KEY + id) ?? {};
  }

  /**
   * A shallow merge: fields that aren't named in state survive, while kept is replaced as a whole.
   */
  #write(id: string, state: PluginState): void {
    this.store.set(STATE_KEY + id, { ...this.#state(id), ...state });
  }
}
