import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField, TextField } from '@/components/ui/FormField';
import { useFeatureEnabled } from '@/live/useFeatureGates';
import { t } from '@/text';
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
    name: 'model' | 'baseUrl' | 'credential' | 'duration' | 'resolution' | 'aspectRatio',
    id: string,
    label: string,
    placeholder = label,
  ) => (
    <FormField label={label}>
      <TextField
        value={draft[name]}
        onChangeText={(text) => onChange({ [name]: text })}
        placeholder={placeholder}
        autoCapitalize="none"
        autoCorrect={false}
        // Browsers store what they complete, and a key may be typed here.
        autoComplete="off"
        testID={`video-backend-${id}`}
      />
    </FormField>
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
      {field('model', 'model', t('i18nSettings.model'))}
      {field('baseUrl', 'url', t('i18nSettings.hTTPSAPIBaseURL'))}
      {field('credential', 'credential', t('i18nSettings.vaultReference'), 'secret://vault/…')}
      {field('duration', 'duration', t('i18nSettings.durationSeconds'))}
      {field(
        'resolution',
        'resolution',
        t('i18nSettings.resolution'),
        t('i18nSettings.resolutionProtocolDependent'),
      )}
      {field('aspectRatio', 'ratio', t('i18nSettings.aspectRatio'))}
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
        label={t('i18nSettings.save')}
        disabled={busy}
        onPress={onSave}
        style={styles.save}
        testID="video-backend-save"
      />
    </View>
  );
}
