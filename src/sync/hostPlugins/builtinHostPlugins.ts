/**
 * The host plugins that the app knows without asking a machine.
 * STAND-IN: host plugins have no screens yet, so that only what the starters of a conversation read of them stands here.
 */
import { t } from '@/text';

export type PluginRecommendation = {
  id: string;
  title: string;
  description: string;
  icon: string;
  /** The plugin's colour stands in. */
  color?: string;
  /** What is sent to the agent. */
  prompt: string;
};

export type HostPlugin = {
  id: string;
  enabled: boolean;
  /** As #RRGGBB. */
  color: string;
  recommendations?: readonly PluginRecommendation[];
};

const MEMORY_COLOR = '#8E7CFF';
const DREAM_PROMPT =
  '请整理并归纳我的项目记忆：调用 memory 工具的 dream 动作（{"action":"dream","scope":"private"}），把最近的 daily logs 与 raw project docs 合并进 Markdown 知识 wiki 的主题页并维护 index.md。当前项目目录由 runtime 自动注入，不要传 project_dir。完成后简要说明更新或新建了哪些主题页。';

export const BUILTIN_HOST_PLUGINS: readonly HostPlugin[] = [
  {
    id: 'norvo.memory',
    enabled: true,
    color: MEMORY_COLOR,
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
  },
  { id: 'agent-secrets', enabled: true, color: '#3DDC97' },
];
