/** Lets the user choose the model for a machine's small decisions. */
import { useState } from 'react';
import { View } from 'react-native';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { SettingsSection } from '@/components/ui/page/SettingsPage';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineListDecisionBackends, machineSetDecisionBackend } from '@/sync/ops/generationBackends';
import { DECISION_MODELS_CAPABILITY } from '@/sync/socket/daemonCapabilities';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { DecisionBackendControls } from './DecisionBackendControls';
import { type BackendValue, backendControls } from './decisionBackend';
import { sectionStyles as styles } from './sectionStyles';
import { useMachineChange } from './useMachineChange';

/** Use the machine's id as the `key`, since the state of the editors belongs to one machine. */
export function DecisionModelSettings({ machineId }: { machineId: string }) {
  const isSupported = useDaemonSupports(machineId, DECISION_MODELS_CAPABILITY);
  const list = useKeyedLoad(isSupported ? machineId : null, machineListDecisionBackends);
  const changes = useMachineChange(t('i18nSettings.decisionModelNotChanged'), list.reload);
  /** The backend whose endpoint is being edited, and the one whose key is. */
  const [editing, setEditing] = useState<Record<BackendValue, string | null>>({ endpoint: null, key: null });

  // After a failed reload, the current choice is unknown. What the user types in an open editor must not be lost, though.
  if (!list.data || (list.error && !editing.endpoint && !editing.key)) return null;
  const { selected, backends, unavailableReason } = list.data;
  const choose = (backend: string | null) =>
    void changes.run(() => machineSetDecisionBackend(machineId, backend));

  return (
    <SettingsSection title={t('i18nSettings.decisionModel')}>
      <SettingsCard style={styles.form}>
        <Text style={styles.note}>{t('i18nSettings.forBoundedDecisionsYesNoRequiresYourOwnKey')}</Text>
        <View style={styles.row}>
          <ChoicePill
            label={t('i18nSettings.automatic')}
            selected={selected === 'auto'}
            disabled={changes.busy}
            onPress={() => choose(null)}
            testID="decision-backend-auto"
          />
          {backends.map(({ id, title, model = '', available, supported }) => (
            <ChoicePill
              key={id}
              label={`${title} · ${model}${available ? '' : t('i18nSettings.notConfigured')}`}
              selected={selected === id}
              disabled={changes.busy || !supported}
              onPress={() => choose(id)}
              testID={`decision-backend-${id}`}
            />
          ))}
          <ChoicePill
            label={t('i18nSettings.off')}
            selected={selected === 'disabled'}
            disabled={changes.busy}
            onPress={() => choose('disabled')}
            testID="decision-backend-disabled"
          />
        </View>
        {!!unavailableReason && (
          <Text style={styles.note} testID="decision-backend-reason">
            {unavailableReason}
          </Text>
        )}
        {backends.map((backend) => (
          <DecisionBackendControls
            key={backend.id}
            machineId={machineId}
            backend={backend}
            offers={backendControls(backend)}
            isEditing={(value) => editing[value] === backend.id}
            edit={(value, isOpen) => setEditing((open) => ({ ...open, [value]: isOpen ? backend.id : null }))}
            changes={changes}
          />
        ))}
      </SettingsCard>
    </SettingsSection>
  );
}
