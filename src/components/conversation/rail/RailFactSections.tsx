/** The rail's sections about how a conversation's agent runs: its environment, its tools, and its background work. */
import { useShallow } from 'zustand/react/shallow';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import type { BackgroundWorkItem } from '@/sync/ops/workItems';
import { formatProjectWorkdir } from '@/sync/personas/workspaces/locationLabels';
import { permissionModeLabel } from '@/sync/session/permissionModeTable';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { formatPathRelativeToHome } from '@/utils/paths';
import { Row, Section } from './RailSection';

/** Conversations with other agents run on this platform, too. */
const VENDOR = 'norvo';

/**
 * What the caller knows about the current run. The model name and the permission mode given here
 * win over those in the session's metadata.
 */
export type RailEnvironment = {
  modelName?: string;
  runtimeEffort?: string;
  /** Undefined if it can't be changed. */
  permissionMode?: string;
  sandboxPolicy?: string;
};

/**
 * Combines the caller's values with the session's metadata. A Row without a value renders nothing,
 * so missing facts need no checks here. On a persona's surface the vendor and the sandbox are left
 * out.
 */
export function RailEnvironmentSection({
  sessionId,
  wobbaSurface,
  modelName,
  runtimeEffort,
  permissionMode,
  sandboxPolicy,
}: RailEnvironment & { sessionId: string; wobbaSurface: boolean }) {
  // The selector builds a new object each time it runs. useShallow compares the fields instead, so
  // that unrelated store changes don't render the section again.
  const { path, homeDir, machine, modelId, ownPermissionMode } = useStorage(
    useShallow(({ sessions, machines }) => {
      const metadata = sessions.get(sessionId)?.metadata;
      const machineId = metadata?.machineId;
      const record = machines.get(machineId ?? '');
      // The machine is shown by its display name if the store has a record of it, then by the host
      // from the metadata, and last by its bare id.
      return {
        path: metadata?.path,
        homeDir: metadata?.homeDir,
        machine: record ? getMachineDisplayName(record) : metadata?.host || machineId,
        modelId: metadata?.modelId || metadata?.proxyModelId,
        ownPermissionMode: metadata?.permissionMode,
      };
    }),
  );
  const workspace = wobbaSurface
    ? formatProjectWorkdir(path, homeDir)
    : path && formatPathRelativeToHome(path, homeDir);
  // The effort "default" turns into null, which drops its row. A permission mode from the caller
  // is translated into a label, while the session's own mode appears as it is stored.
  return (
    <Section title={t('sessionRail.environment')} icon="terminal-outline" testID="session-rail-environment">
      <Row label={t('sessionRail.workspace')} value={workspace} />
      <Row label={t('sessionRail.machine')} value={machine} />
      {!wobbaSurface && <Row label={t('sessionRail.vendor')} value={VENDOR} />}
      <Row label={t('sessionRail.model')} value={modelName || modelId} />
      <Row label={t('sessionRail.effort')} value={runtimeEffort === 'default' ? null : runtimeEffort} />
      <Row
        label={t('sessionRail.permission')}
        value={permissionMode ? permissionModeLabel(permissionMode) : ownPermissionMode}
      />
      {!wobbaSurface && <Row label={t('sessionRail.sandbox')} value={sandboxPolicy} />}
    </Section>
  );
}

/** An unknown count has no row. */
export type RailPluginCounts = { activeSkillCount?: number; agentCount?: number; mcpServerCount?: number };

/**
 * A count of 0 keeps its row, because Row hides only undefined, null and empty text. So 0 skills
 * reads differently from an unknown number of skills.
 */
export function RailPluginsSection({ activeSkillCount, agentCount, mcpServerCount }: RailPluginCounts) {
  return (
    <Section title={t('sessionRail.plugins')} icon="extension-puzzle-outline" testID="session-rail-plugins">
      <Row label={t('sessionRail.skills')} value={activeSkillCount} />
      <Row label={t('sessionRail.agents')} value={agentCount} />
      <Row label={t('sessionRail.mcp')} value={mcpServerCount} />
    </Section>
  );
}

/**
 * The caller owns the list and the navigation; the section only reports which thread was pressed.
 */
export type RailBackground = {
  workItems: readonly BackgroundWorkItem[];
  onOpenWorkItem: (threadId: string) => void;
};

/**
 * Each key joins kind and id, so an id has to be unique only within its kind. An item without a
 * thread can't be pressed, and one without a title shows its id. An empty list gives a single row
 * with the count 0.
 */
export function RailBackgroundSection({ workItems, onOpenWorkItem }: RailBackground) {
  return (
    <Section title={t('sessionRail.background')} icon="play-circle-outline" testID="session-rail-background">
      {workItems.map(({ kind, id, title, status, threadId }) => (
        <Row
          key={`${kind}:${id}`}
          icon="play-circle"
          label={title || id}
          value={statusDot(status)}
          onPress={threadId ? () => onOpenWorkItem(threadId) : undefined}
        />
      ))}
      {workItems.length === 0 && <Row label={t('sessionRail.task')} value={0} />}
    </Section>
  );
}

/**
 * Only running and pending have translated texts. Another status, including one added later, shows
 * its raw value.
 */
function statusDot(status: BackgroundWorkItem['status']): string {
  switch (status) {
    case 'running':
      return t('i18nOther.runningDot');
    case 'pending':
      return t('i18nOther.waitingDot');
    default:
      return status;
  }
}
