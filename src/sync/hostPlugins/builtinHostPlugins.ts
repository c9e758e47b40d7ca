/** The host plugins that the app knows without asking a machine. */
import { t } from '@/text';
import { type HostPlugin, HostPluginSchema } from './hostPlugin';

const MEMORY_COLOR = '#8E7CFF';
/** The form in which the memory's pages are written. */
const WIKI_FORMAT = 'MD';
/**
 * Not passed through `t`: the prompt stays Chinese in every language of the app. It tells the
 * agent to leave out `project_dir`, which the runtime fills in.
 */
const DREAM_PROMPT = `请整理并归纳我的项目记忆：调用 memory 工具的 dream 动作（{"action":"dream","scope":"private"}），把最近的 daily logs 与 raw project docs 合并进 ${WIKI_FORMAT} 知识 wiki 的主题页并维护 index.md。当前项目目录由 runtime 自动注入，不要传 project_dir。完成后简要说明更新或新建了哪些主题页。`;

const MEMORY_PAGE_METHODS = [
  'list',
  'read',
  'sync_docs',
  'dream_status',
  'dream_mark_seen',
  'dream_dismiss',
  'capabilities',
  'dream_proposals',
  'dream_asks',
  'dream_proposal_decide',
  'dream_handoffs',
  'dream_changes',
  'dream_undo',
  'activity',
  'topics',
  'search',
];

/**
 * Spread first into each entry, so that an entry's own fields win. With `package` null, the
 * automatic installation passes over these plugins and `hostPluginHasPackageUpdate` is false for
 * them.
 */
const COMMON = {
  enabled: true,
  enabledByDefault: true,
  status: 'enabled',
  vendors: ['Norvo'],
  auth: null,
  externalCli: null,
  package: null,
};

/**
 * The memory plugin's recommendations and pages are added after the parse because their texts are
 * getters. Copying such an object, as zod does when it parses one, would read the text once and
 * keep the language of that moment. The outer spread is harmless, since it copies only references
 * to the arrays.
 */
export const BUILTIN_HOST_PLUGINS: readonly HostPlugin[] = [
  {
    ...HostPluginSchema.parse({
      ...COMMON,
      id: 'norvo.memory',
      name: 'Norvo Wiki Memory',
      description: `An ${WIKI_FORMAT} knowledge wiki that compounds over time — fast daily logs, index-first topic recall, and slow \`dream\` consolidation into durable interlinked pages. Norvo's runtime-native memory system.`,
      icon: 'library-outline',
      color: MEMORY_COLOR,
      capabilities: ['wiki', 'recall', 'dream', WIKI_FORMAT, 'read/write'],
      surfaces: ['native memory tool', 'prompt', 'skill context'],
    }),
    recommendations: [
      {
        id: 'norvo-memory-dream',
        // These follow the language.
        get title() {
          return t('i18nFinal.dreamMemory');
        },
        get description() {
          return t('i18nFinal.dreamMemoryHint');
        },
        icon: 'sparkles-outline',
        color: MEMORY_COLOR,
        prompt: DREAM_PROMPT,
      },
    ],
    pages: [
      {
        id: 'memory',
        get title() {
          return t('i18nFinal.memory');
        },
        entry: 'ui/index.html',
        slot: 'chat-header-memory',
        desktop: { container: 'cef-pane' },
        mobile: { container: 'rn-webview' },
        rpc: MEMORY_PAGE_METHODS,
      },
    ],
  },
  HostPluginSchema.parse({
    ...COMMON,
    id: 'agent-secrets',
    name: 'Agent Secrets',
    description:
      'Let the agent use API keys and passwords to get work done without the plaintext ever entering the conversation. Reference a secret inline as secret://vault/<name>; the runtime injects it downstream and scrubs it from output. age-encrypted local vault (fnox); no daemon, no cloud. Guest agents (Claude Code / Codex) use the bundled secret-exec CLI.',
    icon: 'lock-closed-outline',
    color: '#3DDC97',
    capabilities: ['vault', 'secret-inject', 'scrub', 'age-encrypted'],
    surfaces: ['secretProvider', 'externalCli (secret-exec)', 'prompt', 'skill context'],
  }),
];

/**
 * Derived from the list, so a plugin added there counts as built in without a further change.
 */
const BUILTIN_IDS: ReadonlySet<string> = new Set(BUILTIN_HOST_PLUGINS.map(({ id }) => id));

/** What neither the app nor the catalogue knows was put on the machine by its user. */
export function hostPluginOrigin({ id, origin }: HostPlugin): 'builtin' | 'store' | 'user' {
  // The id is checked before the recorded origin: a machine that reports "agent-secrets" with the
  // origin "user" still gets "builtin".
  if (BUILTIN_IDS.has(id)) return 'builtin';
  return origin ?? 'user';
}

export function normalizeHostPlugin(plugin: HostPlugin): HostPlugin {
  const origin = hostPluginOrigin(plugin);
  // A plugin whose origin is already right comes back as the same object; otherwise a shallow copy
  // is made and the argument stays as it was.
  return plugin.origin === origin ? plugin : { ...plugin, origin };
}
