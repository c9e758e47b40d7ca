import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: '権限モード',
      default: '既定',
      auto: '自動',
      acceptEdits: '編集を自動承認',
      plan: '計画モード',
      dontAsk: '確認しない',
      bypassPermissions: 'YOLO モード',
      badgeAcceptAllEdits: 'すべての編集を承認',
      badgeBypassAllPermissions: 'すべての権限確認を省略',
      badgePlanMode: '計画モード',
    },
    permissionModeHint: {
      default: 'ファイルの変更やコマンドの実行の前に確認します',
      acceptEdits: 'ファイルは確認なしで変更し、コマンドの実行前に確認します',
      plan: '読み取りと計画だけを行い、何も変更しません',
      bypassPermissions: 'ファイルの変更もコマンドの実行も確認なしで行います',
    },
    sandboxPolicy: {
      title: 'サンドボックスポリシー',
      workspaceWrite: 'ワークスペースのみ',
      unrestricted: 'フルアクセス',
      badgeUnrestricted: 'フルアクセス',
    },
    suggestion: { fileLabel: 'ファイル', folderLabel: 'フォルダー' },
    noMachinesAvailable: 'マシンなし',
  },
  agent: {
    title: 'エージェント',
    detailTitle: 'エージェントの詳細',
    modalDescription: 'dispatch_task で利用できるエージェントです。agent_type パラメーターで指定します。',
    emptyDescription:
      'エージェントを作成すると、指示、ツール、モデルを組み合わせた AI の構成を繰り返し使えます。',
    sourceBuiltin: '組み込み',
    sourceGlobal: 'グローバル',
    sourceWorkspace: 'ワークスペース',
  },
};
