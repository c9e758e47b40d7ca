import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField, TextField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { useAction } from '@/hooks/useAction';
import type { AgentDefinitionInput } from '@/sync/ops/marketsAndAgents';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { EMPTY_DRAFT, finishedDraft, withName } from './agentDraft';

const WIDTH = 500;

const SCOPES = [
  { scope: 'workspace', label: 'agent.scopeWorkspace', icon: 'folder-outline' },
  { scope: 'global', label: 'agent.scopeGlobal', icon: 'globe-outline' },
] as const;

/**
 * Can't be closed while it creates an agent. Closed without creating one, it keeps what was typed for the next time.
 */
export function CreateAgentModal({
  visible,
  onClose,
  onCreate,
}: {
  visible: boolean;
  onClose: () => void;
  onCreate: (definition: AgentDefinitionInput) => Promise<unknown>;
}) {
  const { theme } = useUnistyles();
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const creation = useAction();
  const definition = finishedDraft(draft);
  const change = (fields: Partial<AgentDefinitionInput>) => setDraft({ ...draft, ...fields });
  const create = () => {
    if (!definition) return;
    const onDone = () => {
      setDraft(EMPTY_DRAFT);
      onClose();
    };
    void creation.run(() => onCreate(definition), { onDone });
  };

  const close = () => {
    if (!creation.busy) onClose();
  };

  return (
    <AppModal visible={visible} onClose={close} width={WIDTH} avoidKeyboard>
      <AppModalHeader title={t('agent.newAgent')} onClose={close} />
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
        <ModalButton
          label={t('common.cancel')}
          variant="secondary"
          disabled={creation.busy}
          onPress={close}
        />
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
