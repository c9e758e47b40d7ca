import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField, TextField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { showToast } from '@/components/ui/toast/toast';
import { createFormDrafts } from '@/hooks/createFormDrafts';
import { useAction } from '@/hooks/useAction';
import { useIsMounted } from '@/hooks/useIsMounted';
import { useLatest } from '@/loading/useLatest';
import type { AgentDefinitionInput } from '@/sync/ops/marketsAndAgents';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { EMPTY_DRAFT, finishedDraft, withName } from './agentDraft';

const WIDTH = 500;

const SCOPES = [
  { scope: 'workspace', label: 'agent.scopeWorkspace', icon: 'folder-outline' },
  { scope: 'global', label: 'agent.scopeGlobal', icon: 'globe-outline' },
] as const;

const drafts = createFormDrafts<AgentDefinitionInput>();

/** When it is closed without creating an agent, it keeps what was typed for the next time. */
export function CreateAgentModal({
  machineId,
  visible,
  onClose,
  onCreate,
}: {
  machineId: string;
  visible: boolean;
  onClose: () => void;
  onCreate: (definition: AgentDefinitionInput) => Promise<unknown>;
}) {
  const { theme } = useUnistyles();
  const [draft, setDraft, forget] = drafts.useDraft(machineId, EMPTY_DRAFT);
  const creation = useAction();
  const definition = finishedDraft(draft);
  const change = (fields: Partial<AgentDefinitionInput>) => setDraft({ ...draft, ...fields });
  const isMounted = useIsMounted();
  const now = useLatest({ visible, draft });
  const create = () => {
    if (!definition) return;
    const onDone = () => {
      // The dialog may have been closed meanwhile, or be in use for another agent.
      const isSameDraft = now.current.draft === draft;
      forget();
      if (isSameDraft && now.current.visible && isMounted.current) onClose();
      else showToast({ title: definition.name, message: t('i18nFinal.done') });
    };
    void creation.run(() => onCreate(definition), { onDone });
  };

  return (
    <AppModal visible={visible} onClose={onClose} width={WIDTH} avoidKeyboard>
      <AppModalHeader title={t('agent.newAgent')} onClose={onClose} />
      <AppModalBody contentContainerStyle={styles.fields} testID="agent-form">
        <FormSubmit value={create}>
          <FormField label={t('agent.name')}>
            <TextField
              value={draft.name}
              onChangeText={(name) => setDraft(withName(draft, name))}
              placeholder={t('agent.namePlaceholder')}
              testID="agent-form-name"
            />
          </FormField>
          <FormField label={t('agent.id')} hint={t('agent.idHint')}>
            <TextField
              value={draft.id}
              onChangeText={(id) => change({ id })}
              placeholder={t('agent.idPlaceholder')}
              autoCapitalize="none"
              autoCorrect={false}
              testID="agent-form-id"
            />
          </FormField>
        </FormSubmit>
        <FormField label={t('agent.description')}>
          <TextField
            multiline
            numberOfLines={3}
            value={draft.description}
            onChangeText={(description) => change({ description })}
            placeholder={t('agent.descriptionPlaceholder')}
          />
        </FormField>
        <FormField label={t('agent.scope')}>
          <View style={styles.choices}>
            {SCOPES.map(({ scope, label, icon }) => {
              const selected = draft.scope === scope;
              return (
                <ChoicePill
                  key={scope}
                  label={t(label)}
                  selected={selected}
                  leading={
                    <Icon
                      name={icon}
                      size={16}
                      color={selected ? theme.colors.accent.on : theme.colors.textSecondary}
                    />
                  }
                  onPress={() => change({ scope })}
                  testID={`agent-scope-${scope}`}
                />
              );
            })}
          </View>
        </FormField>
      </AppModalBody>
      <AppModalFooter>
        <ModalCancelButton busy={creation.busy} onPress={onClose} />
        <ModalButton
          label={creation.busy ? t('agent.creating') : t('common.create')}
          disabled={!definition || creation.busy}
          onPress={create}
          testID="agent-create"
        />
      </AppModalFooter>
    </AppModal>
  );
}

const styles = StyleSheet.create({
  fields: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
});
