/**
 * The catalogue of the connectors hub: everything that an agent can be connected to, of whatever kind, as rows with one
 * state, one category and one order.
 */
import { type DeviceCapability, isImplemented } from './device/capabilities';

/** The categories in the order in which they are shown. */
export const CATEGORY_ORDER = [
  'iphone',
  'productivity',
  'communication',
  'data',
  'dev',
  'life',
  'other',
] as const;

/**
 * Derived from the array, so a new category gets its type and its place in the order in one step.
 */
export type ConnectorCategory = (typeof CATEGORY_ORDER)[number];

/** The states in the order in which they are shown: first what needs the user. */
const STATE_ORDER = ['attention', 'connected', 'paused', 'available', 'unsupported'] as const;

/**
 * `compareEntries` ranks by position in the array, so moving a state there moves its rows in the
 * hub.
 */
type ConnectorState = (typeof STATE_ORDER)[number];

export type ConnectorIconLook = { iconUrl?: string; icon?: string; color?: string };

/** What an entry stands for. */
type ConnectorBacking =
  | { kind: 'inbox-instance'; sourceId: string; instanceKind?: string }
  | { kind: 'inbox-template'; pluginId: string; templateId: string }
  | { kind: 'inbox-static-plugin'; pluginId: string; sourceId: string }
  | { kind: 'mcp'; serverId: string }
  | { kind: 'device'; device: 'iphone'; capability: DeviceCapability }
  | {
      /**
       * The two nullable fields are optional in the input; `subscriptionEntry` turns a missing
       * value into null, so readers have one empty case to handle.
       */
      kind: 'subscription';
      pluginId: string;
      vendor: string;
      oauthProvider: string | null;
      actionLabel: string | null;
    }
  | { kind: 'directory'; directoryId: string };

export type ConnectorEntry = {
  /**
   * Starts with the kind of source, such as `mcp:` or `instance:`, so that sources of different
   * kinds may share an id of their own without their rows clashing.
   */
  id: string;
  /** An instance is set up or connected, a definition can be added. */
  tier: 'instance' | 'definition';
  name: string;
  /**
   * Templates, static sources and directory servers come without one.
   */
  typeLabel?: string;
  description: string;
  category: ConnectorCategory;
  icon: ConnectorIconLook;
  /** It gives the agent tools; it delivers messages to the conversation in which it is mounted. */
  abilities: { use: boolean; receive: boolean };
  state: ConnectorState;
  /** It receives, but is mounted in no conversation. */
  unmounted?: boolean;
  recommended: boolean;
  /** Somebody has tried it from end to end. */
  verified: boolean;
  /**
   * Keeps the source's own ids apart, so that nobody has to take the row's `id` to pieces; a
   * directory id, for example, contains a colon itself.
   */
  backing: ConnectorBacking;
};

type Shown = { name: string; description: string; icon: ConnectorIconLook };

/**
 * What the caller has gathered from each kind of source. A missing optional list counts as empty,
 * and without `installedDirectoryIds` no directory server is held back.
 */
export type ConnectorEntriesInput = {
  instances: readonly (Shown & {
    sourceId: string;
    instanceKind?: string;
    typeLabel: string;
    health: 'ok' | 'paused' | 'attention' | 'unmounted';
    canUse: boolean;
  })[];
  templates: readonly (Shown & {
    pluginId: string;
    templateId: string;
    category?: string;
    recommended?: boolean;
    canUse: boolean;
  })[];
  staticSources?: readonly (Shown & {
    pluginId: string;
    sourceId: string;
    category?: string;
    canUse: boolean;
  })[];
  mcp: readonly {
    serverId: string;
    name: string;
    typeLabel: string;
    description?: string;
    icon?: ConnectorIconLook;
    enabled: boolean;
    /**
     * Just "error" makes a difference, and that only while the server is enabled; any other value,
     * or none, counts as connected.
     */
    status?: string;
  }[];
  /** The machine takes the phone's capabilities. */
  deviceConnectorsSupported: boolean;
  devices: readonly (Shown & {
    capability: DeviceCapability;
    typeLabel: string;
    grant?: { state: string } | null;
  })[];
  subscriptions?: readonly (Shown & {
    pluginId: string;
    vendor: string;
    typeLabel?: string;
    category?: string;
    /**
     * Taken over as it is, unlike the other kinds, whose state is worked out or fixed here.
     */
    state: ConnectorState;
    recommended?: boolean;
    oauthProvider?: string | null;
    actionLabel?: string | null;
  })[];
  /**
   * The look lies flat on the server here; `directoryEntry` gathers it into the nested `icon` that
   * rows have.
   */
  directory: readonly (Omit<Shown, 'icon'> &
    ConnectorIconLook & { id: string; category?: string; verified: boolean })[];
  /**
   * Compared with the whole directory id, including its list prefix, as in `china:there`.
   */
  installedDirectoryIds?: ReadonlySet<string>;
};

/**
 * One object shared by the rows of four kinds of source, so changing the abilities of one row in
 * place would change them for the others.
 */
const TOOLS_ONLY = { use: true, receive: false };
const MCP_ICON = { icon: 'hardware-chip-outline', color: '#6366F1' };
const DIRECTORY_ICON = 'extension-puzzle-outline';

const collator = new Intl.Collator();

/**
 * Turns each source into a row by the function for its kind, then sorts them all together. The
 * sort works on the new array, so the caller's lists keep their order. Devices are left out
 * altogether if the machine can't take them, rather than shown as unsupported, and directory
 * servers that are installed are dropped before they become rows.
 */
export function buildConnectorEntries(input: ConnectorEntriesInput): ConnectorEntry[] {
  return [
    ...input.instances.map(instanceEntry),
    ...input.templates.map(templateEntry),
    ...(input.staticSources ?? []).map(staticSourceEntry),
    ...input.mcp.map(mcpEntry),
    ...(input.deviceConnectorsSupported ? input.devices.map(deviceEntry) : []),
    ...(input.subscriptions ?? []).map(subscriptionEntry),
    ...input.directory.filter(({ id }) => !input.installedDirectoryIds?.has(id)).map(directoryEntry),
  ].sort(compareEntries);
}

/**
 * Accepts any value, since plugins and the directory supply categories as free text; undefined and
 * unknown words give false.
 */
export function isConnectorCategory(value: unknown): value is ConnectorCategory {
  return CATEGORY_ORDER.some((category) => category === value);
}

/**
 * The order is fixed by the list here: "use" comes before "receive" when a row has both.
 */
export function abilityBadges({ abilities }: ConnectorEntry): ('use' | 'receive')[] {
  return (['use', 'receive'] as const).filter((ability) => abilities[ability]);
}

/** Whether it can be mounted in a conversation. */
export function mountApplicable({ abilities }: ConnectorEntry): boolean {
  return abilities.receive;
}

/**
 * Keeps a row with an unknown category visible under the usual one for its kind: a template marked
 * "no category" ends up in "communication".
 */
function categoryFrom(category: string | undefined, otherwise: ConnectorCategory): ConnectorCategory {
  return isConnectorCategory(category) ? category : otherwise;
}

/**
 * Each comparison that gives 0 hands over to the next. Subtracting `a` from `b` for `verified`
 * puts tried rows first: for an untried `a` and a tried `b` it gives 1 - 0 = 1, so `b` leads, but
 * only within the same state. The id comes last so that rows with equal names don't depend on the
 * order of the input.
 */
function compareEntries(a: ConnectorEntry, b: ConnectorEntry): number {
  return (
    STATE_ORDER.indexOf(a.state) - STATE_ORDER.indexOf(b.state) ||
    Number(b.verified) - Number(a.verified) ||
    CATEGORY_ORDER.indexOf(a.category) - CATEGORY_ORDER.indexOf(b.category) ||
    collator.compare(a.name, b.name) ||
    collator.compare(a.id, b.id)
  );
}

function instanceEntry(source: ConnectorEntriesInput['instances'][number]): ConnectorEntry {
  const { sourceId, instanceKind, name, typeLabel, description, icon, health, canUse } = source;
  // An unmounted instance works but delivers to nobody, so it ranks with those that need
  // attention; the `unmounted` flag on the row tells the two apart. `as const` keeps the values
  // narrow enough for the type of `state`.
  const states = {
    ok: 'connected',
    paused: 'paused',
    attention: 'attention',
    unmounted: 'attention',
  } as const;
  return {
    id: `instance:${sourceId}`,
    tier: 'instance',
    name,
    typeLabel,
    description,
    category: 'communication',
    icon,
    abilities: { use: canUse, receive: true },
    state: states[health],
    unmounted: health === 'unmounted',
    recommended: false,
    verified: true,
    backing: { kind: 'inbox-instance', sourceId, ...(instanceKind && { instanceKind }) },
  };
}

/**
 * The row's id includes the plugin's, so two plugins may offer templates with the same
 * `templateId`. Receiving is fixed, while use of tools depends on the template.
 */
function templateEntry(template: ConnectorEntriesInput['templates'][number]): ConnectorEntry {
  const { pluginId, templateId, name, description, icon, canUse } = template;
  return {
    id: `template:${pluginId}:${templateId}`,
    tier: 'definition',
    name,
    description,
    category: categoryFrom(template.category, 'communication'),
    icon,
    abilities: { use: canUse, receive: true },
    state: 'available',
    recommended: template.recommended ?? false,
    verified: true,
    backing: { kind: 'inbox-template', pluginId, templateId },
  };
}

/**
 * The row's id is made from `sourceId` alone, so source ids have to differ between plugins. The
 * row is available whatever the source is doing, since the input carries no state.
 */
function staticSourceEntry(
  source: NonNullable<ConnectorEntriesInput['staticSources']>[number],
): ConnectorEntry {
  const { pluginId, sourceId, name, description, icon, canUse } = source;
  return {
    id: `static:${sourceId}`,
    tier: 'definition',
    name,
    description,
    category: categoryFrom(source.category, 'communication'),
    icon,
    abilities: { use: canUse, receive: true },
    state: 'available',
    recommended: false,
    verified: true,
    backing: { kind: 'inbox-static-plugin', pluginId, sourceId },
  };
}

/**
 * A server that is switched off stays an instance, because it is already set up, but counts as
 * available. `enabled` is checked first, so an old error on such a server doesn't call for
 * attention.
 */
function mcpEntry(server: ConnectorEntriesInput['mcp'][number]): ConnectorEntry {
  const { serverId, name, typeLabel, description = '', icon = MCP_ICON, enabled, status } = server;
  return {
    id: `mcp:${serverId}`,
    tier: 'instance',
    name,
    typeLabel,
    description,
    category: 'other',
    icon,
    abilities: TOOLS_ONLY,
    state: !enabled ? 'available' : status === 'error' ? 'attention' : 'connected',
    recommended: false,
    verified: true,
    backing: { kind: 'mcp', serverId },
  };
}

function deviceEntry(device: ConnectorEntriesInput['devices'][number]): ConnectorEntry {
  const { capability, name, typeLabel, description, icon, grant } = device;
  // A capability counts as unsupported if the app doesn't implement it, whatever its grant says,
  // or if the grant itself says so. A missing grant leaves it supported and merely available.
  // `isGranted` builds on this, so a granted capability that isn't implemented can't appear as
  // connected.
  const isSupported = isImplemented(capability) && grant?.state !== 'unsupported';
  const isGranted = isSupported && grant?.state === 'granted';
  return {
    id: `device:iphone:${capability}`,
    tier: isGranted ? 'instance' : 'definition',
    name,
    typeLabel,
    description,
    category: 'iphone',
    icon,
    abilities: TOOLS_ONLY,
    state: isGranted ? 'connected' : isSupported ? 'available' : 'unsupported',
    recommended: isSupported,
    verified: true,
    backing: { kind: 'device', device: 'iphone', capability },
  };
}

function subscriptionEntry(
  subscription: NonNullable<ConnectorEntriesInput['subscriptions']>[number],
): ConnectorEntry {
  const { pluginId, vendor, name, typeLabel, description, icon, state } = subscription;
  // A subscription that is paused or needs attention has been set up nonetheless, so it remains an
  // instance; the other two states make it a definition.
  const isSetUp = state === 'connected' || state === 'attention' || state === 'paused';
  return {
    id: `subscription:${vendor}`,
    tier: isSetUp ? 'instance' : 'definition',
    name,
    typeLabel,
    description,
    category: categoryFrom(subscription.category, 'productivity'),
    icon,
    abilities: TOOLS_ONLY,
    state,
    recommended: subscription.recommended ?? false,
    verified: true,
    backing: {
      kind: 'subscription',
      pluginId,
      vendor,
      oauthProvider: subscription.oauthProvider ?? null,
      actionLabel: subscription.actionLabel ?? null,
    },
  };
}

function directoryEntry(server: ConnectorEntriesInput['directory'][number]): ConnectorEntry {
  // The default icon is set even if there is an `iconUrl`, so the row carries both. `verified`
  // comes from the list, whereas the other kinds fix it to true; this is what lets untried servers
  // sink below the tried ones.
  const { id, name, description, iconUrl, icon = DIRECTORY_ICON, color, verified } = server;
  return {
    id: `directory:${id}`,
    tier: 'definition',
    name,
    description,
    category: categoryFrom(server.category, 'other'),
    icon: { iconUrl, icon, color },
    abilities: TOOLS_ONLY,
    state: 'available',
    recommended: false,
    verified,
    backing: { kind: 'directory', directoryId: id },
  };
}
