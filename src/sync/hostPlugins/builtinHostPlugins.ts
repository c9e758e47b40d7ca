/** The host plugins that the app knows without asking a machine. */
import { t } from '@/text';
import type { HostPlugin } from './hostPlugin';

const MEMORY_COLOR = '#8E7CFF';
/** The form in which the memory's pages are written. */
const WIKI_FORMAT = 'MD';
const DREAM_PROMPT = `请整理并归纳我的项目记忆：调用 memory 工具的 dream 动作（{"action":"dream","scope":"private"}），把最近的 daily logs 与 raw project docs 合并进 ${WIKI_FORMAT} 知识 wiki 的主题页并维护 index.md。当前项目目录由 runtime 自动注入，不要传 project_dir。完成后简要说明更新或新建了哪些主题页。`;

export const BUILTIN_HOST_PLUGINS: readonly HostPlugin[] = [
  {
    id: 'norvo.memory',
    name: 'Norvo Wiki Memory',
    description: `An ${WIKI_FORMAT} knowledge wiki that compounds over time — fast daily logs, index-first topic recall, and slow \`dream\` consolidation into durable interlinked pages. Norvo's runtime-native memory system.`,
    icon: 'library-outline',
    color: MEMORY_COLOR,
    enabled: true,
    status: 'enabled',
    recommendations: [
      {
        id: 'norvo-memory-dream',
        // Follow the language.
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
    composerActions: [],
    messageActions: [],
  },
  {
    id: 'agent-secrets',
    name: 'Agent Secrets',
    description:
      'Let the agent use API keys and passwords to get work done without the plaintext ever entering the conversation. Reference a secret inline as secret://vault/<name>; the runtime injects it downstream and scrubs it from output. age-encrypted local vault (fnox); no daemon, no cloud. Guest agents (Claude Code / Codex) use the bundled secret-exec CLI.',
    icon: 'lock-closed-outline',
    color: '#3DDC97',
    enabled: true,
    status: 'enabled',
    recommendations: [],
    composerActions: [],
    messageActions: [],
  },
];
