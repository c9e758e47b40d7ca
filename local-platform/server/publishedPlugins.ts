/**
 * The host plugins that the server publishes. Their archives are texts with the plugin's description and the code of
 * its methods.
 */
import { createHash } from 'node:crypto';
import { JOURNAL_PAGE } from './journalPage';
import { REPORT_PAGE } from './reportPage';

/**
 * Each record describes a plugin twice: `manifest` for the catalogue and `plugin` for the
 * installed state. `archiveOf` takes the name, description, icon and colour from the manifest, so
 * these are written once; anything else that both sides need must stand in both. The `Record`
 * types accept any key, so a misspelt one passes the type check.
 */
type PublishedPlugin = {
  /**
   * Another plugin's `dependencies` may hold this id, as the calendar's names `garden-journal`, so
   * a renamed plugin needs its dependants changed too.
   */
  id: string;
  /**
   * Part of the archive, so a new version gives a new checksum even when nothing else changes.
   */
  version: string;
  /** The plugin's entry in the catalogue. */
  manifest: Record<string, unknown>;
  /** The plugin as a machine lists it once it is installed. */
  plugin: Record<string, unknown>;
  /** A JavaScript object with the plugin's methods. */
  code: string;
  /** The HTML of its pages by their ids. */
  pages?: Record<string, string>;
};

/**
 * Stands in both the manifest's `surfaces` and the `plugin` part of `garden-journal`, so the
 * recommendation reads the same before and after installation. Both places hold the same object,
 * so an edit here reaches the two at once.
 */
const JOURNAL = {
  id: 'journal',
  title: 'Begin a journal',
  description: 'Keeps what is worth remembering of a conversation.',
  icon: 'journal-outline',
  prompt: 'Tell me something for my journal.',
  starterWhenUnavailable: true,
};

/**
 * Shared by the two halves of `garden-calendar` in the same way as `JOURNAL` by the journal's.
 */
const SEASON = {
  id: 'season',
  title: 'Plan the season',
  description: 'Finds a day for every bed.',
  icon: 'calendar-outline',
  prompt: 'Make a plan for the season.',
  starterWhenUnavailable: true,
};

/**
 * The `quota` entries beside its two uses repeat the vendor `codex` as a literal, so another
 * vendor here must be carried over to both.
 */
const CHATGPT = { vendor: 'codex', oauth: { label: 'Sign in' } };

/**
 * The defaults refer to entries by id: `orchard` and `compost` must be among `models`, and `north`
 * among `regions`. No type ties them together, so a renamed id has to be changed in both places.
 * `compost` has no `contextWindowTokens`, so a reader of the models must cope without it.
 */
const GREENHOUSE_PLAN = {
  name: 'Greenhouse plan',
  models: [
    { id: 'seedling', name: 'Seedling', contextWindowTokens: 131_072 },
    { id: 'orchard', name: 'Orchard', contextWindowTokens: 200_000 },
    { id: 'compost', name: 'Compost' },
  ],
  defaultModelId: 'orchard',
  compressModelId: 'compost',
  regions: [
    { id: 'north', label: 'Northern half' },
    { id: 'south', label: 'Southern half' },
  ],
  defaultRegion: 'north',
  keyPlaceholder: 'gh-…',
};

/**
 * Used as the `auth` of the calendar's catalogue surfaces and of its installed form, which
 * therefore name the same command.
 */
const CALENDAR_AUTH = { mode: 'terminal', command: 'calendar login' };

/**
 * The methods are text, so the compiler doesn't check that an `rpc` name such as `keep` or `list`
 * matches a key in `code`. The page ids in `plugin.pages` likewise need HTML under the same key in
 * `pages`. Within the template literals a backslash is doubled, so that the code receives `\n` as
 * an escape and not as a line break inside a quoted string. The journal's methods keep their
 * entries in the second argument; keeping a message again removes its earlier entry and appends
 * the new one, so an id occurs once, at the end.
 */
export const PUBLISHED_PLUGINS: readonly PublishedPlugin[] = [
  {
    id: 'garden-calendar',
    version: '1.2.0',
    manifest: {
      title: 'Garden Calendar',
      description: 'Puts sowing and harvest into your calendar.',
      icon: 'calendar-outline',
      color: '#F97316',
      developer: 'Norvo',
      category: 'productivity',
      featured: true,
      website: 'https://norvo.example/calendar',
      dependencies: ['garden-journal'],
      surfaces: { auth: CALENDAR_AUTH, recommendations: [SEASON] },
    },
    plugin: {
      auth: CALENDAR_AUTH,
      mcpServers: [{ name: 'calendar', icon: 'calendar-outline' }],
      bundledSkills: [
        { id: 'sowing-days', name: 'sowing-days', description: 'Finds the right week for every seed.' },
      ],
      recommendations: [SEASON],
      externalLinks: { schemes: ['garden-calendar'] },
    },
    code: `{
      schedule: () => ({ inAppRoute: '/settings/scheduled-tasks' }),
      open: ({ day }) => ({
        openUrl: 'garden-calendar://day/' + encodeURIComponent(day),
        openFallbackUrls: { default: ['https://norvo.example/calendar'] },
      }),
    }`,
  },
  {
    id: 'almanac',
    version: '1.0.0',
    manifest: {
      origin: 'builtin',
      autoInstall: true,
      title: 'Almanac',
      description: 'Knows when to sow what.',
      icon: 'book-outline',
      color: '#8B5CF6',
      developer: 'Norvo',
      surfaces: { prompt: {} },
    },
    plugin: {
      messageActions: [
        {
          id: 'keep',
          title: 'Keep in the almanac',
          icon: 'book-outline',
          successIcon: 'checkmark',
          rpc: 'keep',
        },
      ],
    },
    code: `{
      keep: ({ text, content = text }) => ({ kept: content.length }),
    }`,
  },
  {
    id: 'frost-guard',
    version: '1.1.0',
    manifest: {
      title: 'Frost Guard',
      description: 'Reads the forecast and warns before a cold night.',
      icon: 'moon-outline',
      color: '#38BDF8',
      developer: 'Norvo',
    },
    plugin: {},
    code: `{
      check: ({ degrees }) => ({ warns: degrees < 3 }),
    }`,
  },
  {
    id: 'codex',
    version: '1.0.0',
    manifest: {
      title: 'ChatGPT subscription',
      description: 'Lets your agents use the models of your subscription.',
      icon: 'sparkles-outline',
      color: '#10A37F',
      developer: 'Norvo',
      surfaces: { subscription: CHATGPT, quota: { vendor: 'codex' } },
    },
    plugin: { subscription: CHATGPT, quota: { vendor: 'codex' } },
    // The machine itself signs in, since a plugin's methods here have no network access.
    code: '{}',
  },
  {
    id: 'greenhouse-plan',
    version: '1.0.0',
    manifest: {
      title: 'Greenhouse Plan',
      description: 'Adds the models of your Greenhouse plan with one key.',
      icon: 'leaf-outline',
      color: '#16A34A',
      developer: 'Greenhouse',
      category: 'models',
      surfaces: { profilePresets: GREENHOUSE_PLAN },
    },
    plugin: { profilePresets: GREENHOUSE_PLAN },
    // The machine itself creates the profiles.
    code: '{}',
  },
  {
    id: 'garden-journal',
    version: '1.0.0',
    manifest: {
      title: 'Garden Journal',
      description: 'Keeps replies, reads from them and shows them on a page of its own.',
      icon: 'journal-outline',
      color: '#15803D',
      developer: 'Norvo',
      category: 'productivity',
      featured: true,
      surfaces: { recommendations: [JOURNAL] },
    },
    plugin: {
      recommendations: [JOURNAL],
      messageActions: [
        {
          id: 'keep',
          title: 'Keep in the journal',
          icon: 'journal-outline',
          successIcon: 'checkmark',
          rpc: 'keep',
        },
      ],
      entries: [
        {
          id: 'read',
          title: 'Read from the journal',
          slot: 'composer-plus',
          icon: 'mci:glasses',
          target: { kind: 'rpc', rpc: 'read' },
        },
        {
          id: 'open',
          title: 'Garden Journal',
          slot: 'chat-header-action',
          icon: 'journal-outline',
          target: { kind: 'page', page: 'index' },
        },
        {
          id: 'open-beside',
          title: 'Journal beside the chat',
          slot: 'composer-plus',
          icon: 'book-outline',
          target: { kind: 'page', page: 'beside' },
        },
        {
          id: 'open-from-navigation',
          title: 'Garden Journal',
          slot: 'nav-item',
          icon: 'journal-outline',
          target: { kind: 'page', page: 'index' },
        },
      ],
      pages: [
        { id: 'index', title: 'Garden Journal', rpc: ['list', 'remove'] },
        // The desktop app shows this page in the browser pane.
        { id: 'beside', title: 'Journal', rpc: ['list', 'remove'], desktop: { container: 'cef-pane' } },
        { id: 'entries', title: 'Entries', slot: 'plugin-detail', rpc: ['list', 'remove'] },
      ],
    },
    code: `{
      keep: ({ content, message_id }, kept) => {
        const others = (kept.entries ?? []).filter(({ id }) => id !== message_id);
        kept.entries = [...others, { id: message_id, text: content }];
      },
      read: (_, { entries = [] }) => ({
        say: entries.length
          ? 'From the journal:\\n\\n' + entries.map(({ text }) => '> ' + text.replaceAll('\\n', '\\n> ')).join('\\n\\n')
          : 'The journal is empty. The button “Keep in the journal” under a reply puts it there.',
      }),
      list: (_, { entries = [] }) => entries,
      remove: ({ id }, kept) => {
        kept.entries = (kept.entries ?? []).filter((entry) => entry.id !== id);
        return kept.entries;
      },
    }`,
    pages: { index: JOURNAL_PAGE, beside: JOURNAL_PAGE, entries: JOURNAL_PAGE, report: REPORT_PAGE },
  },
];

/** The archive that a machine downloads. */
export function archiveOf({ id, version, manifest, plugin, code, pages }: PublishedPlugin): string {
  // The catalogue's `title` becomes the archive's `name`. The rest of the manifest, such as
  // `developer` or `surfaces`, stays out of the archive, so a change there leaves the checksum as
  // it was.
  const { title: name, description, icon, color } = manifest;
  // `plugin` is spread last, so a `name` or `icon` of its own would replace the manifest's. A
  // plugin without `pages` gets no such key, since JSON leaves out undefined values. The keys
  // follow the order written here, so the same record gives the same text each time, on which the
  // checksum depends.
  return JSON.stringify({ id, version, plugin: { name, description, icon, color, ...plugin }, code, pages });
}

/**
 * Builds the archive anew and hashes that text, so the checksum fits a download only if the output
 * of `archiveOf` is sent character for character. Parsing and formatting it again on the way would
 * break the match.
 */
export function checksumOf(plugin: PublishedPlugin): string {
  // A string is hashed as its UTF-8 bytes. Some texts hold characters beyond ASCII, such as “…”,
  // so the archive must be sent in that encoding too. The result is 64 lower-case hex digits.
  return createHash('sha256').update(archiveOf(plugin)).digest('hex');
}
