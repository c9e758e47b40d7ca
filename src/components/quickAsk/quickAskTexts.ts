/** The texts of quick ask, which are the same in every language. */
import type { QuickAskPhase } from '@/quickAsk/quickAskDictation';

export const QUICK_ASK_TEXTS = {
  title: '随手问',
  cancel: '取消',
  noComputer: '电脑未连接，暂时无法发送',
  screenshot: '屏幕截图',
  question: '想问什么',
} as const;

export const recipientText = (name: string) => `发给 ${name}`;

type PhaseTexts = { status: string; placeholder: string; microphone: string };

const FREE_PLACEHOLDER = '说一句或打字（可不填）';

export const QUICK_ASK_PHASE_TEXTS: Readonly<Record<QuickAskPhase, PhaseTexts>> = {
  // The space keeps the line's height.
  idle: { status: ' ', placeholder: FREE_PLACEHOLDER, microphone: '再说一句' },
  listening: { status: '● 正在听', placeholder: '正在听，直接说…', microphone: '停止' },
  transcribing: { status: '正在转写…', placeholder: '正在转写…', microphone: '取消' },
  failed: { status: '转写失败，录音已保留', placeholder: FREE_PLACEHOLDER, microphone: '重试转写' },
};

export const QUICK_ASK_SETTINGS_TEXTS = {
  unsupported: '这个版本还不支持随手问，请更新 Norvo。',
  subtitle: '按一下 → 说一句话 → 点发送。截屏和你的话一起发给默认 Wobba。',
  once: '只需设置一次',
  becomeAssistant: '把 Norvo 设为数字助理',
  howToBecome:
    '在「辅助应用」里选 Norvo。之后在任何界面长按电源键（或从屏幕底部角落向上滑，取决于系统设置）就能随手问。',
  isAssistant: '✓ 已设为数字助理',
  isNotAssistant: '还没有设置',
  chooseAgain: '重新选择',
  choose: '去设置',
  addShortcut: '添加「随手问」快捷指令',
  howToAdd: '添加后，在「设置 › 辅助功能 › 触控 › 轻点背面」里选它，就能在任何界面随手问。',
  add: '添加',
  openWithShortcuts: '用「快捷指令」打开，点「添加快捷指令」',
  notAdded: '没能添加',
  afterwards: '之后',
  howToAsk: '唤起后说一句话，点「发送」就回到原来的界面。回答好了，回到 Norvo 时 Wobba 旁边会有未读点。',
} as const;
