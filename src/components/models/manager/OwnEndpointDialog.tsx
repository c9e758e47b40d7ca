/** Adds the user's own endpoint for reading or creating images to a machine. */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { Text } from '@/components/ui/Text';
import { createFormDrafts } from '@/hooks/createFormDrafts';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { randomUUID } from '@/utils/randomUUID';
import { ProfileField } from '../ProfileField';
import { sectionStyles } from '../settings/sectionStyles';

const EMPTY = { name: '', model: '', baseUrl: '', apiKey: '' };

export type OwnEndpointCapability = 'vision' | 'imageGeneration';

/** Until an endpoint is saved, it has the same id with every try, so that none is added twice. */
const newIds = (): Record<OwnEndpointCapability, string> => ({
  vision: randomUUID(),
  imageGeneration: randomUUID(),
});

/** The fields that are sent to the machine. It needs the key itself, and stores it. */
type OwnEndpoint = typeof EMPTY & { id: string; capability: OwnEndpointCapability };

const TEXTS = {
  vision: {
    title: 'settingsSweep.addVisionModel',
    hint: 'settingsSweep.visionEndpointHint',
    name: 'settingsSweep.ownVisionEndpoint',
    model: 'vision-model-id',
  },
  imageGeneration: {
    title: 'settingsSweep.addImageEndpoint',
    hint: 'settingsSweep.imageEndpointHint',
    name: 'settingsSweep.ownImageEndpoint',
    model: 'image-model-id',
  },
} as const;

const drafts = createFormDrafts<{ typed: typeof EMPTY; ids: ReturnType<typeof newIds> } | null>();

/** When it is closed without saving, it keeps what was typed for the next time. */
export function OwnEndpointDialog({
  machineId,
  visible,
  capability,
  listedIds,
  busy,
  onSave,
  onClose,
}: {
  machineId: string;
  visible: boolean;
  capability: OwnEndpointCapability;
  /** The endpoints that the machine has. */
  listedIds: readonly string[];
  busy: boolean;
  /** Resolves with whether it was saved. */
  onSave: (endpoint: OwnEndpoint) => Promise<boolean>;
  onClose: () => void;
}) {
  const [draft, setDraft, forget] = drafts.useDraft(machineId, null);
  const typed = draft?.typed ?? EMPTY;
  const isAdded = listedIds.some((id) => Object.values(draft?.ids ?? {}).includes(id));
  const forgetAdded = useEffectEvent(forget);
  // An endpoint may have been added though the answer was lost. What is typed next must not replace it.
  useEffect(() => {
    if (isAdded && !visible) forgetAdded();
  }, [isAdded, visible]);
  const texts = TEXTS[capability];
  const [name, model, baseUrl, apiKey] = [typed.name, typed.model, typed.baseUrl, typed.apiKey].map((text) =>
    text.trim(),
  );
  const save = async () => {
    if (!draft || !model || !baseUrl || !apiKey) return;
    const endpoint = { id: draft.ids[capability], name: name || model, model, baseUrl, apiKey, capability };
    if (await onSave(endpoint)) forget();
  };
  const field = (key: keyof typeof EMPTY) => ({
    value: typed[key],
    onChangeText: (text: string) =>
      setDraft((current) => ({
        typed: { ...(current?.typed ?? EMPTY), [key]: text },
        ids: current?.ids ?? newIds(),
      })),
  });

  return (
    <AppModal visible={visible} onClose={onClose} avoidKeyboard cardStyle={styles.card}>
      <AppModalHeader title={t(texts.title)} onClose={onClose} />
      <AppModalBody contentContainerStyle={styles.body}>
        <Text style={sectionStyles.note}>{t(texts.hint)}</Text>
        <FormSubmit value={save}>
          <FormField label={t('wobbaUi.name')}>
            <TextField
              {...field('name')}
              placeholder={t(texts.name)}
              autoComplete="off"
              testID="image-backend-name"
            />
          </FormField>
          <ProfileField
            {...field('model')}
            label={t('settingsSweep.modelId')}
            placeholder={texts.model}
            testID="image-backend-model"
          />
          <ProfileField
            {...field('baseUrl')}
            label={t('profiles.baseURL')}
            keyboardType="url"
            placeholder="https://api.example.com/v1"
            testID="image-backend-base-url"
          />
          <ProfileField
            {...field('apiKey')}
            label={t('settingsSweep.apiKey')}
            secureTextEntry
            placeholder="sk-…"
            testID="image-backend-api-key"
          />
        </FormSubmit>
      </AppModalBody>
      <AppModalFooter>
        <ModalCancelButton busy={busy} onPress={onClose} />
        <Button
          size="compact"
          label={t('common.save')}
          disabled={!model || !baseUrl || !apiKey}
          loading={busy}
          onPress={() => void save()}
          testID="image-backend-save"
        />
      </AppModalFooter>
    </AppModal>
  );
}

const styles = StyleSheet.create({
  card: { maxHeight: '90%', borderRadius: ui.radius.dialog },
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
});
