/** The host plugins that the server publishes. Their archives are texts: what the plugin is, and the code of its methods. */
import { createHash } from 'node:crypto';

type PublishedPlugin = {
  id: string;
  version: string;
  /** How the catalogue presents it. */
  manifest: Record<string, unknown>;
  /** What a machine tells of it once it is installed. */
  plugin: Record<string, unknown>;
  /** An object with its methods, as JavaScript. */
  code: string;
};

const SEASON = {
  id: 'season',
  title: 'Plan the season',
  description: 'Finds a day for every bed.',
  icon: 'calendar-outline',
  prompt: 'Make a plan for the season.',
  starterWhenUnavailable: true,
};

const CALENDAR_AUTH = { mode: 'terminal', command: 'calendar login' };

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
      surfaces: { auth: CALENDAR_AUTH, recommendations: [SEASON] },
    },
    plugin: {
      auth: CALENDAR_AUTH,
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
      keep: ({ text }) => ({ kept: text.length }),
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
];

/** What a machine downloads. */
export function archiveOf({ id, version, manifest, plugin, code }: PublishedPlugin): string {
  const { title: name, description, icon, color } = manifest;
  return JSON.stringify({ id, version, plugin: { name, description, icon, color, ...plugin }, code });
}

export function checksumOf(plugin: PublishedPlugin): string {
  return createHash('sha256').update(archiveOf(plugin)).digest('hex');
}
