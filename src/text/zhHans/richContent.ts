import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: '交互小部件',
    generating: '正在生成…',
    unfinished: '尚未完成就已停止',
    tapToRun: '点击运行',
    rerun: '重新运行',
    scriptError: ({ message }) => `脚本错误：${message}`,
    confirmTitle: '发给 agent 吗？',
    confirmSend: '发送',
    confirmCancel: '取消',
    openAddress: '打开这个地址吗？',
    loadImage: ({ host }) => `从 ${host} 加载图片`,
    copyAsPrompt: '复制为 prompt',
    copied: '已复制，粘贴到对话里即可',
    copyFailed: '复制失败',
    noMachineCalls: '只有 Agent 在对话中显示的内容才能使用你的电脑。',
    noOriginSession: '这个文件在这里没有来源对话，结果只能复制。',
    leftPage: '这个页面试图打开其他地址，已被关闭。',
    stoppedPage: '这个页面让应用负荷过重，已被停止。',
    pageTookKeyboard: '这个页面不断抢占键盘，已被停止。',
    rejected: {
      'no-gesture': '已忽略：页面在没有点击或按键时尝试发送。',
      'rate-limited': '已忽略：发送太快（每秒最多一次）。',
      'budget-exhausted': '这个小部件的发送次数已用完。',
      'invalid-payload': '已忽略：页面发送的数据无效或过大。',
    },
    submittedTitle: '已提交',
    submittedFromWidget: '来自之前回复里的小部件',
    submittedFromFile: ({ path }) => `来自 ${path}`,
  },
  machineCall: {
    title: '在你的电脑上执行？',
    fromOutside: '应用外部的链接请求执行此操作。',
    computer: '电脑',
    action: '操作',
    againForTool: '选择不再询问后，在关闭应用之前，这个对话可以用任意值使用这个工具。',
    againForCall: '选择不再询问后，在关闭应用之前，仅对完全相同的值有效。',
  },
  markdown: {
    codeCopied: '代码已复制到剪贴板',
    copyFailed: '没能复制代码',
    mermaidRenderFailed: 'mermaid 图表渲染失败',
  },
  images: { expired: '图片已过期', zoomHint: '滚动缩放 · 双击放大 3 倍' },
};
