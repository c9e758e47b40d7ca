/** Lets the user choose what creates videos for a machine's agents, and add backends of their own. */
import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { SettingsSection } from '@/components/ui/page/SettingsPage';
import { useFeatureEnabled } from '@/live/useFeatureGates';
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import type { MediaBackendCandidate, MediaBackendInfo } from '@/sync/models/modelBackends';
import { machineDeleteVideoBackend, machineSetDefaultImageBackend } from '@/sync/ops/generationBackends';
import { t } from '@/text';
import { randomUUID } from '@/utils/randomUUID';
import { sectionStyles as styles } from './sectionStyles';
import { useMachineChange } from './useMachineChange';
import { VideoBackendForm } from './VideoBackendForm';
import { afterSave, newVideoBackend, saveVideoBackend } from './videoBackend';

const VIDEO_CAPABILITY = 'media-video-v1';

/** Use the machine's id as the `key`, since the state of the form belongs to one machine. */
export function VideoBackendSettings({
  machineId,
  info: { selected, candidates },
  reload,
  allowsOwnKeys,
}: {
  machineId: string;
  info: MediaBackendInfo;
  /** Loads a new `info`. */
  reload: () => Promise<unknown>;
  allowsOwnKeys: boolean;
}) {
  const isOffered = useFeatureEnabled(VIDEO_CAPABILITY, machineId);
  const { run, busy } = useMachineChange(t('i18nSettings.videoBackendNotChanged'), reload);
  const [draft, setDraft] = useState(newVideoBackend);
  const [isAdding, setAdding] = useState(false);
  if (!isOffered) return null;

  const choose = (key: string | null) =>
    void run(() => machineSetDefaultImageBackend(machineId, key, 'videoGeneration'));
  const remove = async ({ key, label: name }: MediaBackendCandidate) => {
    const isConfirmed = await Modal.confirm(
      t('i18nSettings.deleteVideoBackend'),
      askAbout(machineId, t('i18nSettings.deleteBackendConfirm', { name })),
      { confirmText: t('common.delete'), destructive: true },
    );
    if (isConfirmed) await run(() => machineDeleteVideoBackend(machineId, key));
  };
  const hasManaged = candidates.some(({ kind }) => kind === 'managed');

  return (
    <SettingsSection title={t('i18nSettings.videoGenerationModel')}>
      <SettingsCard style={styles.form}>
        <View style={styles.row}>
          <ChoicePill
            label={t(hasManaged ? 'i18nSettings.automaticBuiltInSeedance' : 'i18nSettings.notSelected')}
            selected={!selected}
            disabled={busy}
            onPress={() => choose(null)}
            testID="videoGeneration-backend-none"
          />
          {candidates.map(({ key, label, available }) => (
            <ChoicePill
              key={key}
              label={available ? label : label + t('i18nSettings.currentlyUnavailable')}
              selected={selected === key}
              disabled={busy}
              onPress={() => choose(key)}
              testID={`videoGeneration-backend-${key}`}
            />
          ))}
        </View>
        {allowsOwnKeys && (
          <View style={styles.group}>
            <Button
              size="compact"
              variant="secondary"
              label={t('i18nSettings.addYourOwnVideoBackend')}
              onPress={() => setAdding(!isAdding)}
              style={styles.save}
              testID="video-backend-add"
            />
            {isAdding && (
              // Another try with the same words has the same id, so that the backend isn't added twice.
              <VideoBackendForm
                machineId={machineId}
                draft={draft}
                onChange={(fields) => setDraft({ ...draft, ...fields, id: randomUUID() })}
                busy={busy}
                onSave={() =>
                  void run(
                    () => saveVideoBackend(machineId, draft),
                    () => setDraft(afterSave(draft)),
                  )
                }
              />
            )}
            {candidates
              .filter(({ kind }) => kind === 'byok')
              .map((candidate) => (
                <Button
                  key={candidate.key}
                  size="compact"
                  variant="secondary"
                  label={t('i18nSettings.deleteBackend', { name: candidate.label })}
                  disabled={busy || candidate.key === selected}
                  onPress={() => void remove(candidate)}
                  style={styles.save}
                  testID={`video-backend-delete-${candidate.key}`}
                />
              ))}
          </View>
        )}
      </SettingsCard>
    </SettingsSection>
  );
}
