import { modelButtonText } from '@/sync/models/modelLabel';
import type { ModelList } from '@/sync/ops/models';
import type { Session } from '@/sync/store/types';
import { useSessionAccessControls } from './useSessionAccessControls';
import { useSessionMcpControls } from './useSessionMcpControls';
import { useSessionModelControls } from './useSessionModelControls';
import { useSessionRuntimeControls } from './useSessionRuntimeControls';
import { useSessionWorkItemControls } from './useSessionWorkItemControls';

export type SessionControls = ReturnType<typeof useSessionControls>;

/**
 * The settings with which a conversation's agent runs, as props for the composer, the toolbar below it, and the rail
 * beside the conversation.
 */
export function useSessionControls(session: Session, models: ModelList, isCompact: boolean) {
  const { id: sessionId, metadata } = session;
  const runtime = useSessionRuntimeControls(sessionId);
  const model = useSessionModelControls(session, models, { control: runtime.model, isCompact });
  const access = useSessionAccessControls(session, runtime);
  const mcp = useSessionMcpControls(sessionId, metadata?.machineId);
  const background = useSessionWorkItemControls(session);
  return {
    composer: {
      ...model,
      permissionMode: access.permissionMode,
      onPermissionModeChange: access.onPermissionModeChange,
      activeMcpCount: mcp.activeCount,
      onMcpClick: mcp.open,
    },
    toolbar: {
      ...access,
      mcpServerCount: mcp.serverCount,
      onMcpClick: mcp.open,
      workItemCount: background.workItems.length,
      onWorkItemsClick: background.open,
    },
    rail: {
      modelName: modelButtonText(model.selectedLlmProfileId, models.models, ''),
      runtimeEffort: session.runtimeEffort,
      permissionMode: access.permissionMode,
      sandboxPolicy: access.sandboxPolicy,
      mcpServerCount: mcp.serverCount,
      workItems: background.workItems,
      onOpenWorkItem: background.onOpenThread,
    },
  };
}
