/** The page for a machine's models: their sources, and which task uses which model. */

import { router, useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { LoadedView } from '@/components/ui/LoadedView';
import { useRevealInPage } from '@/components/ui/page/revealInPage';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { managedModelsOffered, modelsLocked, ownModelsAllowed } from '@/config/editionFeatures';
import { topUpAllowed } from '@/config/storefrontPolicy';
import { useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useMachineProfiles } from '@/hooks/useMachineModels';
import { useModelQuota } from '@/hooks/useModelQuota';
import { useIsConnectionLost } from '@/hooks/useOutage';
import { usePageMachine } from '@/hooks/usePageMachine';
import { machineDisconnectSubscription, machineSubscriptionStatus } from '@/sync/hostPlugins/subscriptionOps';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { machinePresence } from '@/sync/machines/machinePresence';
import { defaultModelInvalidMessage, storedDefaultModel } from '@/sync/models/defaultModel';
import type { LlmProfile, LlmProfileInput } from '@/sync/models/llmProfile';
import { readsVendorQuota } from '@/sync/models/modelSources';
import type { UsageRowKey } from '@/sync/models/usageRows';
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import { machineSaveImageBackend, machineSetDefaultImageBackend } from '@/sync/ops/generationBackends';
import { invalidateModels } from '@/sync/ops/modelLists';
import type { ProfileList } from '@/sync/ops/models';
import {
  machineChangeProfile,
  machineResetDefaultProfile,
  machineSetDefaultProfile,
  machineSetLightModel,
} from '@/sync/ops/profiles';
import { useAllMachines, useLocalMachineId } from '@/sync/store/machineHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { refusalError } from '@/utils/rpcError';
import { ProfileEditorDialog } from '../editor/ProfileEditorDialog';
import { DecisionModelSettings } from '../settings/DecisionModelSettings';
import { MachinePicker, type MachinePickerEntry } from '../settings/MachinePicker';
import { ManagedModelCatalogMoreButton } from '../settings/ManagedModelCatalogMoreButton';
import { type ModelSettingsActions, ModelSettingsV4 } from '../settings/ModelSettingsV4';
import { VideoBackendSettings } from '../settings/VideoBackendSettings';
import { modelSettingsData } from './modelSettingsData';
import { type OwnEndpointCapability, OwnEndpointDialog } from './OwnEndpointDialog';
import { ProfileImportDialog } from './ProfileImportDialog';

export function ProfileManager() {
  const routeMachineId = useLocalSearchParams<{ machineId?: string }>().machineId;
  const machines = useAllMachines();
  const localMachineId = useLocalMachineId();
  const isConnectionLost = useIsConnectionLost();
  const pageMachineId = usePageMachine(routeMachineId);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const chosen = routeMachineId ? undefined : machines.find(({ id }) => id === chosenId);
  const machineId = chosen?.id ?? pageMachineId;
  const hasMachine = machines.length > 0 && !!machineId;
  return (
    <SettingsPage
      title={t('profiles.title')}
      subtitle={hasMachine ? undefined : t('profiles.storageHint')}
      titleAccessory={
        hasMachine &&
        !routeMachineId && (
          <MachinePicker
            machines={machines.map((machine) => pickerEntry(machine, localMachineId, isConnectionLost))}
            machineId={machineId}
            onChange={setChosenId}
          />
        )
      }
      testID="screen-settings-profiles"
    >
      {hasMachine ? (
        <View style={styles.page}>
          {!!routeMachineId && <PageMachineName machineId={machineId} />}
          {/* Input, choices and running actions belong to one machine. */}
          <MachineProfiles key={machineId} machineId={machineId} canImport={machines.length > 1} />
        </View>
      ) : (
        <OnceMachinesKnown>
          <Surface tone="muted" border testID="profiles-no-machine">
            <Text style={styles.hint}>{t('profiles.noMachineConnected')}</Text>
          </Surface>
        </OnceMachinesKnown>
      )}
    </SettingsPage>
  );
}

function MachineProfiles({ machineId, canImport }: { machineId: string; canImport: boolean }) {
  const profiles = useMachineProfiles(machineId);
  return (
    <LoadedView load={profiles}>
      {(list) => (
        <LoadedProfiles
          machineId={machineId}
          list={list}
          showChange={() => profiles.reload({ force: false })}
          canImport={canImport}
        />
      )}
    </LoadedView>
  );
}

function LoadedProfiles({
  machineId,
  list,
  showChange,
  canImport,
}: {
  machineId: string;
  list: ProfileList;
  /** Resolves once the list includes the latest change. */
  showChange: () => Promise<void>;
  canImport: boolean;
}) {
  const signedIn = useIsSignedIn();
  const quota = useModelQuota(machineId, { subscriptions: list.profiles.some(readsVendorQuota), signedIn });
  const { run, busy } = useAction();
  const [edited, setEdited] = useState<LlmProfile | 'new' | null>(null);
  const [isImporting, setImporting] = useState(false);
  const [endpoint, setEndpoint] = useState<{ isOpen: boolean; capability: OwnEndpointCapability }>({
    isOpen: false,
    capability: 'imageGeneration',
  });
  const [showsVideo, setShowsVideo] = useState(false);
  const find = (profileId: string) => list.profiles.find(({ id }) => id === profileId);

  const topUp = topUpAllowed() ? () => navigateToSettings('topup') : undefined;
  const actions: ModelSettingsActions = {
    onPick: (row, value) =>
      void run(
        async () =>
          unwrapOrThrow(await saveUsagePick(machineId, row, value), t('settingsSweep.settingUnsupported')),
        { failureTitle: t('modelV4.changeFailed'), onDone: showChange },
      ),
    onAddSubscription: modelsLocked()
      ? undefined
      : () => router.push({ pathname: '/skills', params: { machineId } }),
    onManaged: signedIn ? topUp : () => router.push('/login'),
    onAddKey: ownModelsAllowed() ? () => setEdited('new') : undefined,
    onImportKeys: canImport && ownModelsAllowed() ? () => setImporting(true) : undefined,
    onEditKey: (profileId) => setEdited(find(profileId) ?? null),
    onSetGroupCompress: async (profileId) => {
      const profile = find(profileId);
      if (!profile) return;
      const mark = (current: LlmProfileInput) => ({ ...current, is_compress_model: true });
      unwrapOrThrow(await machineChangeProfile(machineId, profile, mark), t('profiles.failedToSave'));
      await showChange();
    },
    onSubscriptionManage: async (vendorId, action) => {
      const { error } =
        action === 'recheck'
          ? await machineSubscriptionStatus(machineId, vendorId)
          : await machineDisconnectSubscription(machineId, vendorId, false);
      // The check may change which models the machine lists.
      if (action === 'recheck') invalidateModels(machineId);
      await showChange();
      if (error) throw refusalError(error);
    },
    onOwnEndpoint: ownModelsAllowed()
      ? (row) => {
          if (row === 'video') setShowsVideo(true);
          else setEndpoint({ isOpen: true, capability: row === 'vision' ? 'vision' : 'imageGeneration' });
        }
      : undefined,
  };
  const closeEndpoint = () => setEndpoint((current) => ({ ...current, isOpen: false }));

  return (
    <View style={styles.page}>
      <DefaultModelNotice list={list} />
      <ModelSettingsV4
        data={{ ...modelSettingsData(list, signedIn), ...quota }}
        busy={busy}
        actions={actions}
        advanced={
          <View>
            {/* Each of these models needs a key or a server of the user's. */}
            {ownModelsAllowed() && <DecisionModelSettings machineId={machineId} />}
            {managedModelsOffered() && <ManagedModelCatalogMoreButton machineId={machineId} />}
          </View>
        }
      />
      {showsVideo && list.videoBackend && (
        <Revealed>
          <VideoBackendSettings
            machineId={machineId}
            info={list.videoBackend}
            reload={showChange}
            allowsOwnKeys={ownModelsAllowed()}
          />
        </Revealed>
      )}
      <ProfileEditorDialog
        machineId={machineId}
        profiles={list.profiles}
        defaultProfileId={list.defaultIsAutomatic ? undefined : storedDefaultModel(list)?.id}
        target={edited}
        onClose={() => setEdited(null)}
      />
      {isImporting && (
        <ProfileImportDialog
          machineId={machineId}
          profiles={list.profiles}
          onClose={() => setImporting(false)}
        />
      )}
      <OwnEndpointDialog
        visible={endpoint.isOpen}
        capability={endpoint.capability}
        busy={busy}
        onSave={(own) =>
          run(
            async () =>
              unwrapOrThrow(await machineSaveImageBackend(machineId, own), t('profiles.failedToSave')),
            { onDone: closeEndpoint },
          )
        }
        onClose={closeEndpoint}
      />
    </View>
  );
}

/** Shown if the machine refuses to use the chosen default model, with its reason. */
function DefaultModelNotice({ list }: { list: ProfileList }) {
  const stored = storedDefaultModel(list);
  const message = stored && !stored.valid && defaultModelInvalidMessage(stored);
  if (!message) return null;
  return (
    <View accessibilityRole="alert" style={styles.notice} testID="profiles-default-model-invalid">
      <Text style={styles.noticeText} testID={`profiles-default-model-invalid-text-${stored.reason}`}>
        {message}
      </Text>
      <Text style={styles.hint} testID="profiles-default-model-invalid-hint">
        {t('profiles.defaultModelInvalidHint')}
      </Text>
    </View>
  );
}

/** Scrolls the page to content that the user has opened at its end. */
function Revealed({ children }: { children: ReactNode }) {
  const part = useRevealInPage(true);
  return (
    <View ref={part} collapsable={false}>
      {children}
    </View>
  );
}

function pickerEntry(
  machine: Machine,
  localMachineId: string | null,
  isConnectionLost: boolean,
): MachinePickerEntry {
  return {
    id: machine.id,
    name: machine.metadata ? getMachineDisplayName(machine) : t('settingsSweep.keyRequired'),
    presence: machinePresence(machine, localMachineId, isConnectionLost),
    here: machine.id === localMachineId,
  };
}

/** @param value from `pickValue`; null lets the machine choose */
function saveUsagePick(machineId: string, row: UsageRowKey, value: string | null): Promise<MachineAnswer> {
  switch (row) {
    case 'chat':
      return value === null
        ? machineResetDefaultProfile(machineId)
        : machineSetDefaultProfile(machineId, value);
    case 'light':
      return machineSetLightModel(machineId, value);
    case 'vision':
      return machineSetDefaultImageBackend(machineId, value, 'vision');
    case 'image':
      return machineSetDefaultImageBackend(machineId, value, 'imageGeneration');
    case 'video':
      return machineSetDefaultImageBackend(machineId, value, 'videoGeneration');
  }
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  notice: {
    gap: ui.space[1],
    padding: ui.space[4],
    borderWidth: 1,
    borderRadius: ui.radius.card,
    borderColor: theme.colors.textSecondary,
    backgroundColor: theme.colors.input.background,
  },
  noticeText: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.text },
}));
