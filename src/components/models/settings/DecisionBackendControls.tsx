/** Controls for the endpoint and the key of a decision model: buttons that edit and clear them, and their editors. */
import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { FormSubmit } from '@/components/ui/formSubmit';
import { expectsKeys } from '@/hooks/useFocusVisible';
import type { MachineAnswer } from '@/sync/ops/envelope';
import {
  type DecisionBackend,
  machineSetDecisionEndpoint,
  machineSetDecisionKey,
} from '@/sync/ops/generationBackends';
import { t } from '@/text';
import { ProfileField } from '../ProfileField';
import { VaultReferenceField } from '../VaultReferenceField';
import {
  type BackendControls,
  type BackendValue,
  proposedReference,
  saveDecisionEndpoint,
  saveDecisionKey,
} from './decisionBackend';
import { sectionStyles as styles } from './sectionStyles';
import type { MachineChanges } from './useMachineChange';

const ENDPOINT_EXAMPLE = 'http://127.0.0.1:8008/v1/systemone';

export function DecisionBackendControls({
  machineId,
  backend,
  offers,
  isEditing,
  edit,
  changes,
}: {
  machineId: string;
  backend: DecisionBackend;
  offers: BackendControls;
  isEditing: (value: BackendValue) => boolean;
  edit: (value: BackendValue, isOpen: boolean) => void;
  changes: MachineChanges;
}) {
  const { id, title: name, endpoint, keyConfigured } = backend;
  if (!offers.endpoint && !offers.key) return null;

  const save = (value: BackendValue, operation: () => Promise<MachineAnswer>) =>
    void changes.run(operation, () => edit(value, false));
  const buttons = (value: BackendValue, label: string, clear: (() => Promise<MachineAnswer>) | null) => (
    <>
      <Button
        size="compact"
        variant="secondary"
        label={label}
        disabled={changes.busy}
        onPress={() => edit(value, !isEditing(value))}
        testID={`decision-${value}-edit-${id}`}
      />
      {clear && (
        <Button
          size="compact"
          variant="secondary"
          label={t('i18nSettings.clear')}
          accessibilityHint={label}
          disabled={changes.busy}
          onPress={() => void changes.run(clear)}
          testID={`decision-${value}-clear-${id}`}
        />
      )}
    </>
  );

  return (
    <View style={styles.group}>
      <View style={styles.row}>
        {offers.endpoint &&
          buttons(
            'endpoint',
            t(endpoint ? 'i18nSettings.editBackendEndpoint' : 'i18nSettings.configureBackendEndpoint', {
              name,
            }),
            endpoint ? () => machineSetDecisionEndpoint(machineId, id, null) : null,
          )}
        {offers.key &&
          buttons(
            'key',
            t(keyConfigured ? 'i18nSettings.replaceBackendKey' : 'i18nSettings.setBackendKey', { name }),
            keyConfigured ? () => machineSetDecisionKey(machineId, id, null) : null,
          )}
      </View>
      {isEditing('endpoint') && (
        <EndpointEditor
          backend={backend}
          busy={changes.busy}
          onSave={(draft) => save('endpoint', () => saveDecisionEndpoint(machineId, id, draft))}
        />
      )}
      {isEditing('key') && (
        <KeyEditor
          backend={backend}
          busy={changes.busy}
          onSave={(typed) => save('key', () => saveDecisionKey(machineId, id, typed))}
        />
      )}
    </View>
  );
}

type EditorProps<Draft> = {
  backend: DecisionBackend;
  busy: boolean;
  onSave: (draft: Draft) => void;
};

function EndpointEditor({ backend, busy, onSave }: EditorProps<{ url: string; model: string }>) {
  const [draft, setDraft] = useState({ url: backend.endpoint ?? '', model: backend.model ?? '' });
  return (
    <View style={styles.group}>
      <FormSubmit value={() => onSave(draft)}>
        <ProfileField
          autoFocus={expectsKeys()}
          value={draft.url}
          onChangeText={(url) => setDraft({ ...draft, url })}
          keyboardType="url"
          accessibilityLabel={t('i18nSettings.decisionEndpointUrl')}
          placeholder={ENDPOINT_EXAMPLE}
          testID={`decision-endpoint-url-${backend.id}`}
        />
        <ProfileField
          value={draft.model}
          onChangeText={(model) => setDraft({ ...draft, model })}
          accessibilityLabel={t('i18nSettings.decisionModelId')}
          placeholder={backend.defaultModel || backend.model}
          testID={`decision-model-id-${backend.id}`}
        />
      </FormSubmit>
      <Button
        size="compact"
        label={t('common.save')}
        disabled={busy}
        onPress={() => onSave(draft)}
        style={styles.save}
        testID={`decision-endpoint-save-${backend.id}`}
      />
    </View>
  );
}

function KeyEditor({ backend, busy, onSave }: EditorProps<string>) {
  const [reference, setReference] = useState(proposedReference(backend));
  return (
    <View style={styles.group}>
      <FormSubmit value={() => onSave(reference)}>
        <VaultReferenceField
          value={reference}
          onChangeText={setReference}
          // A pasted key replaces the suggested reference. Appended to it, the key would be taken for the name
          // of a vault entry.
          selectTextOnFocus
          testID={`decision-key-ref-${backend.id}`}
        />
      </FormSubmit>
      <Button
        size="compact"
        label={t('i18nSettings.saveReference')}
        disabled={busy}
        onPress={() => onSave(reference)}
        style={styles.save}
        testID={`decision-key-save-${backend.id}`}
      />
    </View>
  );
}
