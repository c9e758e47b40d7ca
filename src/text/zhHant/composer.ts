import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: '權限模式',
      default: '預設',
      auto: '自動',
      acceptEdits: '接受編輯',
      plan: '計劃模式',
      dontAsk: '不詢問',
      bypassPermissions: 'Yolo 模式',
      badgeAcceptAllEdits: '接受所有編輯',
      badgeBypassAllPermissions: '略過所有權限',
      badgePlanMode: '計劃模式',
    },
    permissionModeHint: {
      default: '修改檔案或執行命令前先詢問',
      acceptEdits: '直接修改檔案，執行命令前先詢問',
      plan: '只讀取和擬定計劃，不做任何修改',
      bypassPermissions: '修改檔案和執行命令都不再詢問',
    },
    sandboxPolicy: {
      title: '沙箱策略',
      workspaceWrite: '僅工作區',
      unrestricted: '完全存取',
      badgeUnrestricted: '完全存取',
    },
    suggestion: { fileLabel: '檔案', folderLabel: '資料夾' },
    noMachinesAvailable: '沒有可用的裝置',
  },
  agent: {
    title: 'Agent',
    detailTitle: 'Agent 詳情',
    modalDescription: 'dispatch_task 可用的 Agent，用 agent_type 參數指定。',
    emptyDescription: '建立 Agent，把指令、工具和模型存成可重複使用的 AI 設定。',
    sourceBuiltin: '內建',
    sourceGlobal: '全域',
    sourceWorkspace: '工作區',
  },
};
