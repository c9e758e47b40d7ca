/** Adds the user's own endpoint for reading or creating images to a machine. */
import { useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { randomUUID } from '@/utils/randomUUID';
import { ProfileField } from '../ProfileField';
import { sectionStyles } from '../settings/sectionStyles';

const EMPTY = { name: '', model: '', baseUrl: '', apiKey: '' };

export type OwnEndpointCapability = 'vision' | 'imageGeneration';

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

/** When it is closed without saving, it keeps what was typed for the next time. */
export function OwnEndpointDialog({
  visible,
  capability,
  busy,
  onSave,
  onClose,
}: {
  visible: boolean;
  capability: OwnEndpointCapability;
  busy: boolean;
  /** Resolves with whether it was saved. */
  onSave: (endpoint: OwnEndpoint) => Promise<boolean>;
  onClose: () => void;
}) {
  const [typed, setTyped] = useState(EMPTY);
  // Another try with the same words has the same id, so that the endpoint isn't added twice.
  const [id, setId] = useState(randomUUID);
  const texts = TEXTS[capability];
  const [name, model, baseUrl, apiKey] = [typed.name, typed.model, typed.baseUrl, typed.apiKey].map((text) =>
    text.trim(),
  );
  const change = (fields: Partial<typeof EMPTY>) => {
    setTyped((current) => ({ ...current, ...fields }));
    setId(randomUUID());
  };
  const save = async () => {
    if (!model || !baseUrl || !apiKey) return;
    if (await onSave({ id, name: name || model, model, baseUrl, apiKey, capability })) change(EMPTY);
  };
  const field = (key: keyof typeof EMPTY) => ({
    value: typed[key],
    onChangeText: (text: string) => change({ [key]: text }),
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
