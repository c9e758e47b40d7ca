import { chosenModelText, modelButtonText } from '@/sync/models/modelLabel';
import type { Session } from '@/sync/store/types';
import { useSessionAccessControls } from './useSessionAccessControls';
import { useSessionMcpControls } from './useSessionMcpControls';
import { useSessionModelControls } from './useSessionModelControls';
import type { SessionModels } from './useSessionModels';
import { useSessionRuntimeControls } from './useSessionRuntimeControls';
import { useSessionWorkItemControls } from './useSessionWorkItemControls';

export type SessionControls = ReturnType<typeof useSessionControls>;

/**
 * Everything that changes how a conversation's agent runs, for the composer and for the toolbar below it, and what the rail
 * beside the conversation tells of it.
 */
export function useSessionControls(session: Session, models: SessionModels, isCompact: boolean) {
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
      // The model of an agent that takes none of these may be any other.
      modelName: (runtime.model.outcome === 'unsupported' ? modelButtonText : chosenModelText)(
        model.selectedLlmProfileId,
        models.models,
        '',
      ),
      runtimeEffort: session.runtimeEffort,
      permissionMode: access.permissionMode,
      sandboxPolicy: access.sandboxPolicy,
      mcpServerCount: mcp.serverCount,
      workItems: background.workItems,
      onOpenWorkItem: background.onOpenThread,
    },
  };
}
