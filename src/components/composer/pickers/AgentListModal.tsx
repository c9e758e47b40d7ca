import { AGENT_SOURCES, sourceGroups } from '@/components/skills/sourceGroups';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import type { AgentDefinition } from '@/sync/ops/marketsAndAgents';
import { t } from '@/text';
import { EmptyPicker, PickerDialog, SourceGroupList } from './PickerDialog';

const SIZE = { width: 380, height: 560, listHeight: 390 };

/** Lists the agents that a conversation's agent can call. There is nothing to choose, since it does so by itself. */
export function AgentListModal({
  agents,
  onClose,
}: {
  agents: readonly AgentDefinition[];
  onClose: () => void;
}) {
  return (
    <PickerDialog
      title={t('agent.title')}
      subtitle={t('agent.modalDescription')}
      onClose={onClose}
      size={SIZE}
      buttons={<ModalButton label={t('common.ok')} onPress={onClose} />}
      testID="agent-list"
    >
      {agents.length === 0 && <EmptyPicker icon="cube-outline">{t('agent.emptyDescription')}</EmptyPicker>}
      <SourceGroupList
        groups={sourceGroups(agents, AGENT_SOURCES)}
        icon="cube-outline"
        detailOf={({ allowed_tools: tools }) =>
          tools.length > 0 ? t('chatList.toolsCount', { count: tools.length }) : undefined
        }
      />
    </PickerDialog>
  );
}
