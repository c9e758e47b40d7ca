/** The settings of a persona itself: its other models, its name, colour, folder and memory. */
import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { QuotaPopover } from '@/components/models/quota/QuotaPopover';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Text } from '@/components/ui/Text';
import { ColorSwatches } from '@/components/wobba/ColorSwatches';
import { DirectoryPickerModal } from '@/components/wobba/DirectoryPickerModal';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useAction } from '@/hooks/useAction';
import { useMachineProfiles } from '@/hooks/useMachineModels';
import type { LlmProfile } from '@/sync/models/llmProfile';
import { isSubscriptionModel, subscriptionVendorId } from '@/sync/models/modelFilters';
import { compactWorkdirLabel } from '@/sync/personas/activity/wobbaSettingsView';
import { memoryModeLabel } from '@/sync/personas/memory/memoryRecords';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { updateWobba } from '@/sync/personas/wobbaRefresh';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { formatPathRelativeToHome } from '@/utils/paths';
import { wobbaAuxiliaryLane, wobbaDeclaredCapabilities, wobbaMediaLane } from './modelLanes';
import { ModelLane, ReadonlyRow } from './SettingsPieces';

const NAME_MAX_CHARS = 24;

export type WobbaSettingsExtrasProps = {
  wobba: WobbaRecord;
  machineId: string;
  currentModel: LlmProfile | undefined;
  onOpenModelSettings: () => void;
};

export function WobbaSettingsExtras({
  wobba,
  machineId,
  currentModel,
  onOpenModelSettings,
}: WobbaSettingsExtrasProps) {
  return (
    <>
      <PaymentGroup machineId={machineId} model={currentModel} />
      <SharedModelsGroup machineId={machineId} model={currentModel} onLeave={onOpenModelSettings} />
      <IdentityGroups wobba={wobba} machineId={machineId} />
    </>
  );
}

/** Shows who pays for the model of the conversation. */
function PaymentGroup({ machineId, model }: { machineId: string; model: LlmProfile | undefined }) {
  const isSubscription = !!model && isSubscriptionModel(model);
  const isManaged = !isSubscription && model?.isProxy === true;
  const vendor = model ? subscriptionVendorId(model) : null;
  const hint = () => {
    if (isSubscription) return t('wobbaSettings.subscriptionHint');
    if (isManaged && moneySurfaceVisible()) return t('wobbaSettings.balanceHint');
    if (isManaged) return t('i18nSettings.builtInModelsUsesQuota');
    return model ? t('wobbaSettings.ownHint') : t('wobbaSettings.unknownQuota');
  };
  return (
    <ItemGroup title={t('wobbaSettings.quota')}>
      <View style={styles.card}>
        <Text style={styles.text}>{hint()}</Text>
        {(isSubscription || isManaged) && (
          <QuotaPopover
            key={`${machineId}\n${vendor ?? 'managed'}`}
            machineId={machineId}
            showNorvoBalance={isManaged}
            showVendorQuota
            preferredVendor={vendor}
            modelQuotaSummary={model?.quotaSummary}
            modelPickerGroup={model?.pickerGroup}
            currentModelId={model?.id}
          />
        )}
      </View>
    </ItemGroup>
  );
}

/** The models that all agents of a machine share. */
function SharedModelsGroup({
  machineId,
  model,
  onLeave,
}: {
  machineId: string;
  model: LlmProfile | undefined;
  onLeave: () => void;
}) {
  const { data: catalogue, error } = useMachineProfiles(machineId);
  const auxiliary = wobbaAuxiliaryLane(model, catalogue);
  const memory = {
    title: t('wobbaSettings.memoryModel'),
    value: auxiliary.value,
    detail: t('wobbaSettings.memoryModelHint'),
  };
  return (
    <ItemGroup title={t('wobbaSettings.auxiliary')}>
      <View style={styles.card}>
        {!catalogue && (
          <Text style={styles.note}>
            {error ? t('wobbaSettings.catalogFailed') : t('wobbaSettings.catalogLoading')}
          </Text>
        )}
        <ModelLane lane={auxiliary} />
        <ModelLane lane={memory} />
        <ModelLane lane={wobbaMediaLane(t('wobbaSettings.image'), catalogue?.imageBackend)} />
        <ModelLane lane={wobbaMediaLane(t('wobbaSettings.vision'), catalogue?.visionBackend)} />
        <Text style={styles.note}>{wobbaDeclaredCapabilities(model)}</Text>
        <Button
          variant="secondary"
          size="compact"
          label={t('wobbaSettings.editShared')}
          onPress={() => {
            onLeave();
            navigateToSettings('profiles', { machineId });
          }}
          style={styles.button}
          testID="settings-shared-models"
        />
        <Text style={styles.note}>{t('wobbaSettings.editSharedHint')}</Text>
      </View>
    </ItemGroup>
  );
}

function IdentityGroups({ wobba, machineId }: { wobba: WobbaRecord; machineId: string }) {
  const { id, name, color, workdir = '' } = wobba;
  const homeDir = useMachine(machineId)?.metadata?.homeDir;
  const [isBrowsing, setBrowsing] = useState(false);
  const { run, busy, isBusy } = useAction({ key: [machineId, id], parallelRows: true });
  /** Each colour has a row of its own, so that a second one can be pressed before the first is saved. */
  const failureTitle = t('wobbaSettings.failed');
  const change = (row: string, changed: Parameters<typeof updateWobba>[2]) =>
    void run(() => updateWobba(machineId, id, changed), { row, failureTitle });

  return (
    <>
      <ItemGroup title={t('wobbaSettings.identity')}>
        <View style={styles.card}>
          <NameField
            key={id}
            name={name}
            disabled={busy}
            saving={isBusy('name')}
            onSave={(wanted, onDone) =>
              void run(() => updateWobba(machineId, id, { name: wanted }), {
                row: 'name',
                failureTitle,
                onDone,
              })
            }
          />
          <ColorSwatches color={color} withCheck onChoose={(wanted) => change(wanted, { color: wanted })} />
        </View>
      </ItemGroup>

      <ItemGroup title={t('wobbaSettings.readonly')}>
        <ReadonlyRow
          icon="folder-outline"
          title={t('wobbaSettings.workdir')}
          value={compactWorkdirLabel(formatPathRelativeToHome(workdir, homeDir))}
          accessibilityLabel={workdir}
          action={
            <Button
              variant="secondary"
              size="compact"
              label={t('projects.browseOrCreateDirectory')}
              disabled={busy}
              loading={isBusy('workdir')}
              onPress={() => {
                Keyboard.dismiss();
                setBrowsing(true);
              }}
              testID="settings-workdir"
            />
          }
        />
        <ReadonlyRow
          divider
          icon="library-outline"
          title={t('memory.title')}
          value={memoryModeLabel(wobba.memoryMode)}
        />
      </ItemGroup>

      <DirectoryPickerModal
        visible={isBrowsing}
        machineId={machineId}
        homeDir={homeDir}
        initialPath={workdir || undefined}
        onClose={() => setBrowsing(false)}
        onSelect={(path) => {
          if (path && path !== workdir) change('workdir', { workdir: path });
        }}
      />
    </>
  );
}

function NameField({
  name,
  disabled,
  saving,
  onSave,
}: {
  name: string;
  disabled: boolean;
  saving: boolean;
  onSave: (name: string, onDone: () => void) => void;
}) {
  /** Null until the user types something: the field then follows the name, which may also be changed elsewhere. */
  const [typed, setTyped] = useState<string | null>(null);
  const text = typed ?? name;
  const wanted = text.trim();
  const canSave = wanted !== '' && wanted !== name && !disabled;
  const save = () => {
    if (canSave) onSave(wanted, () => setTyped(null));
  };
  return (
    <View style={styles.name}>
      <TextField
        value={text}
        onChangeText={setTyped}
        onSubmitEditing={save}
        maxLength={NAME_MAX_CHARS}
        placeholder={t('wobbaUi.name')}
        accessibilityLabel={t('wobbaUi.name')}
        returnKeyType="done"
        containerStyle={styles.nameField}
        testID="settings-name"
      />
      <Button
        size="compact"
        label={t('common.save')}
        disabled={!canSave}
        loading={saving}
        onPress={save}
        testID="settings-name-save"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[4], padding: ui.space[4] },
  text: { ...ui.type.bodySmall, color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  button: { alignSelf: 'flex-start' },
  name: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  nameField: { flex: 1, width: 'auto' },
}));
