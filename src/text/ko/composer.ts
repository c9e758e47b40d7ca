/*
 * Provides the Korean wording for the message input's permission and sandbox choices and for the
 * agent list. It contains only fixed strings, checked at compile time against the English shape.
 */
import type { composer as english } from '../en/composer';
import type { Translation } from '../textTable';

/**
 * Mode keys are identifiers and stay untranslated. Hints cover four of the six modes: `auto` and
 * `dontAsk` have a label but no hint, so a lookup by mode must allow for undefined. In the agent
 * description, `dispatch_task` and `agent_type` are likewise literal names.
 */
export const composer: Translation<typeof english> = {
  agentInput: {
    permissionMode: {
      title: '권한 모드',
      default: '기본',
      auto: '자동',
      acceptEdits: '편집 허용',
      plan: '계획 모드',
      dontAsk: '묻지 않음',
      bypassPermissions: 'Yolo 모드',
      badgeAcceptAllEdits: '모든 편집 허용',
      badgeBypassAllPermissions: '모든 권한 우회',
      badgePlanMode: '계획 모드',
    },
    permissionModeHint: {
      default: '파일을 바꾸거나 명령을 실행하기 전에 물어봅니다',
      acceptEdits: '파일은 묻지 않고 바꾸지만, 명령은 실행하기 전에 물어봅니다',
      plan: '읽고 계획만 세우며 아무것도 바꾸지 않습니다',
      bypassPermissions: '묻지 않고 파일을 바꾸고 명령을 실행합니다',
    },
    sandboxPolicy: {
      title: '샌드박스 정책',
      workspaceWrite: '워크스페이스만',
      unrestricted: '전체 액세스',
      badgeUnrestricted: '전체 액세스',
    },
    suggestion: { fileLabel: '파일', folderLabel: '폴더' },
    noMachinesAvailable: '머신 없음',
  },
  agent: {
    title: '에이전트',
    detailTitle: '에이전트 세부 정보',
    modalDescription: 'dispatch_task에 쓸 수 있는 에이전트입니다. agent_type 매개변수로 지정하세요.',
    emptyDescription: '에이전트를 만들어 지침, 도구, 모델을 담은 AI 구성을 재사용하세요.',
    sourceBuiltin: '기본 제공',
    sourceGlobal: '전역',
    sourceWorkspace: '워크스페이스',
  },
};
