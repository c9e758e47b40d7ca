import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: '权限模式',
      default: '默认',
      auto: '自动',
      acceptEdits: '接受编辑',
      plan: '计划模式',
      dontAsk: '不询问',
      bypassPermissions: 'Yolo 模式',
      badgeAcceptAllEdits: '接受所有编辑',
      badgeBypassAllPermissions: '跳过所有权限',
      badgePlanMode: '计划模式',
    },
    permissionModeHint: {
      default: '修改文件或运行命令前先询问',
      acceptEdits: '直接修改文件，运行命令前先询问',
      plan: '只读取和制定计划，不做任何修改',
      bypassPermissions: '修改文件和运行命令都不再询问',
    },
    sandboxPolicy: {
      title: '沙箱策略',
      workspaceWrite: '仅工作区',
      unrestricted: '完全访问',
      badgeUnrestricted: '完全访问',
    },
    suggestion: { fileLabel: '文件', folderLabel: '文件夹' },
    noMachinesAvailable: '没有设备',
  },
  agent: {
    title: 'Agent',
    detailTitle: 'Agent 详情',
    modalDescription: 'dispatch_task 可用的 Agent，用 agent_type 参数指定。',
    emptyDescription: '创建 Agent，把指令、工具和模型存成可重复使用的 AI 配置。',
    sourceBuiltin: '内置',
    sourceGlobal: '全局',
    sourceWorkspace: '工作区',
  },
};
