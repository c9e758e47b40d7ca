import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { expectsKeys } from '@/hooks/useFocusVisible';
import { useFeatureEnabled } from '@/live/useFeatureGates';
import { t } from '@/text';
import { ProfileField } from '../ProfileField';
import { VaultReferenceField } from '../VaultReferenceField';
import { sectionStyles as styles } from './sectionStyles';
import type { VideoBackendDraft } from './videoBackend';

const REFERENCES_CAPABILITY = 'media-references-v1';

export function VideoBackendForm({
  machineId,
  draft,
  onChange,
  busy,
  onSave,
}: {
  machineId: string;
  draft: VideoBackendDraft;
  onChange: (fields: Partial<VideoBackendDraft>) => void;
  busy: boolean;
  onSave: () => void;
}) {
  const takesReferences = useFeatureEnabled(REFERENCES_CAPABILITY, machineId);
  const field = (
    name: 'model' | 'baseUrl' | 'duration' | 'resolution' | 'aspectRatio',
    id: string,
    label: string,
    placeholder = label,
  ) => (
    <ProfileField
      autoFocus={name === 'model' && expectsKeys()}
      label={label}
      value={draft[name]}
      onChangeText={(text) => onChange({ [name]: text })}
      placeholder={placeholder}
      testID={`video-backend-${id}`}
    />
  );
  const protocol = (value: VideoBackendDraft['protocol'], id: string, label: string) => (
    <ChoicePill
      label={label}
      selected={draft.protocol === value}
      onPress={() => onChange({ protocol: value })}
      testID={`video-backend-protocol-${id}`}
    />
  );

  return (
    <View style={styles.form}>
      <View style={styles.row}>
        {protocol('ark-video-tasks', 'ark', t('i18nSettings.arkAsynchronousTasks'))}
        {takesReferences &&
          protocol('dashscope-video-synthesis', 'dashscope', t('i18nSettings.dashScopeWan'))}
      </View>
      <FormSubmit value={onSave}>
        {field('model', 'model', t('i18nSettings.model'))}
        {field('baseUrl', 'url', t('i18nSettings.hTTPSAPIBaseURL'))}
        <FormField label={t('i18nSettings.vaultReference')}>
          <VaultReferenceField
            value={draft.credential}
            onChangeText={(credential) => onChange({ credential })}
            testID="video-backend-credential"
          />
        </FormField>
        {field('duration', 'duration', t('i18nSettings.durationSeconds'))}
        {field(
          'resolution',
          'resolution',
          t('i18nSettings.resolution'),
          t('i18nSettings.resolutionProtocolDependent'),
        )}
        {field('aspectRatio', 'ratio', t('i18nSettings.aspectRatio'))}
      </FormSubmit>
      <Button
        size="compact"
        variant="secondary"
        label={t(draft.generateAudio ? 'i18nSettings.nativeAudioOn' : 'i18nSettings.nativeAudioOff')}
        onPress={() => onChange({ generateAudio: !draft.generateAudio })}
        style={styles.save}
        testID="video-backend-audio"
      />
      <Button
        size="compact"
        label={t('common.save')}
        disabled={busy}
        onPress={onSave}
        style={styles.save}
        testID="video-backend-save"
      />
    </View>
  );
}
