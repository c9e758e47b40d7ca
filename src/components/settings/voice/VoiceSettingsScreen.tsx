/** Switches calls on and off for the personas' computer, and lets the user choose the model and voice. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { Switch } from '@/components/ui/Switch';
import { useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useMachineProfiles } from '@/hooks/useMachineModels';
import { LIVE_CAPABILITY } from '@/live/featureGates';
import { useFeatureBlockReason, useLiveEnabled } from '@/live/useFeatureGates';
import { resolveVoiceModel, resolveVoiceTimbre, VOICE_MODELS } from '@/live/voiceCatalogue';
import { Modal } from '@/modal/modalManager';
import { machineInWords } from '@/sync/machines/machineInWords';
import { machineSetFeatureFlag } from '@/sync/ops/plugins';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useDaemonCapabilityStatus, useIsMachineOnline } from '@/sync/store/machineHooks';
import { useIsDataReady, useSettingMutable } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/**
 * The machine's reported state, `isEnabled`, is read once here and decides the whole page. The
 * voice and delegate groups are mounted only while calls are on, so the hook that gets the
 * machine's profiles doesn't run before that.
 */
export function VoiceSettingsScreen() {
  const machineId = useWobbaMachineId();
  const machineName = useStorage((state) => machineInWords(state, machineId));
  const isEnabled = useLiveEnabled(machineId);
  return (
    <SettingsPage
      title={t('settingsNavigation.voice')}
      subtitle={t('settingsNavigation.voiceHint')}
      testID="screen-settings-voice"
    >
      <View style={styles.groups}>
        <ItemGroup
          title={t('i18nLive.calls')}
          footer={[t('i18nLive.callsHint'), machineName].filter(Boolean).join('\n')}
          testID="section-voice-call"
        >
          <CallsItem machineId={machineId} isEnabled={isEnabled} />
        </ItemGroup>
        {isEnabled && (
          <>
            <VoiceGroup />
            <DelegateGroup machineId={machineId} />
          </>
        )}
      </View>
    </SettingsPage>
  );
}

/** The switch shows what the machine reports, so that it moves only after the machine has confirmed the change. */
function CallsItem({ machineId, isEnabled }: { machineId: string; isEnabled: boolean }) {
  const { textLink } = useUnistyles().theme.colors;
  // Serves only to choose the subtitle; it doesn't disable the switch.
  const blockReason = useFeatureBlockReason(LIVE_CAPABILITY, machineId);
  // An empty id means that there is no machine only once the data is ready. Before that, it may
  // simply not have arrived.
  const hasNoMachine = useIsDataReady() && !machineId;
  // While this holds, the switch is disabled too, because its position would say nothing about the
  // machine.
  const isUnknown = useDaemonCapabilityStatus(machineId, LIVE_CAPABILITY) === 'unknown';
  // Only an explicit `false` counts as offline. With any other result, an unknown state is shown
  // as loading.
  const isAway = useIsMachineOnline(machineId) === false;
  const { run, busy } = useAction({ key: machineId });
  // The first match wins. An unknown state reads as offline or loading, except when there is no
  // machine: nothing would ever arrive then, so the text falls through to the block reason or
  // "disabled".
  const subtitle = () => {
    if (isEnabled) return t('i18nLive.enabled');
    if (isUnknown && !hasNoMachine) return t(isAway ? 'loadError.offline' : 'i18nLive.loading');
    return t(blockReason === 'account-not-allowed' ? 'i18nLive.accountNotAllowed' : 'i18nLive.disabled');
  };
  // Nothing has to be undone after a failure: the switch takes its value from `isEnabled`, which
  // this function doesn't touch. `busy` blocks a second change until the first has ended.
  const change = (isOn: boolean) =>
    run(() => machineSetFeatureFlag(machineId, LIVE_CAPABILITY, isOn), {
      failureTitle: t('i18nLive.toggleFailed'),
      failureMessage: t('i18nLive.computerUnresponsive'),
    });
  return (
    <Item
      title={t('i18nLive.calls')}
      subtitle={subtitle()}
      icon={<RowIcon name="call-outline" color={isEnabled ? textLink : undefined} />}
      rightElement={
        <Switch
          value={isEnabled}
          disabled={isUnknown || busy}
          onValueChange={(isOn) => void change(isOn)}
          testID="voice-call-toggle"
        />
      }
      testID="voice-call-toggle-row"
    />
  );
}

/**
 * The settings hold ids, which may be null for the voice. What is shown and marked as current
 * comes from the resolved model and voice, never from the raw ids.
 */
function VoiceGroup() {
  const { chevron } = useUnistyles().theme.colors.groupped;
  const isSignedOut = !useIsSignedIn();
  const [modelId, setModelId] = useSettingMutable('voiceModel');
  const [timbreId, setTimbreId] = useSettingMutable('voiceTimbre');
  const model = resolveVoiceModel(modelId);
  // Needs the resolved model, since each model has its own list of voices.
  const timbre = resolveVoiceTimbre(model, timbreId);
  // Signing out changes only the icons' colour, the footer and the extra row. Both pickers stay
  // usable.
  const iconColor = isSignedOut ? chevron : undefined;
  const chooseModel = () =>
    Modal.alert(
      t('i18nLive.voiceModel'),
      t('i18nLive.chooseModel'),
      VOICE_MODELS.map(({ id, label }) => ({
        text: marked(label, id === model.id),
        // Choosing the current model again must stop here, or the reset below would discard the
        // chosen voice.
        onPress: () => {
          if (id === model.id) return;
          setModelId(id);
          // The voices depend on the model.
          setTimbreId(null);
        },
      })),
    );
  const chooseVoice = () =>
    Modal.alert(
      t('i18nLive.voice'),
      t('i18nLive.chooseVoice'),
      model.timbres.map(({ id, label, hint }) => ({
        text: marked(`${label} · ${t(hint)}`, id === timbre.id),
        // The model's first voice is stored as null, the same value that a change of model sets.
        // Any other voice is stored by its id.
        onPress: () => setTimbreId(id === model.timbres[0].id ? null : id),
      })),
    );
  return (
    <ItemGroup
      title={t('i18nLive.voiceModel')}
      footer={t(isSignedOut ? 'i18nLive.credentialsHint' : 'i18nLive.modelHint')}
      testID="section-voice-model"
    >
      <Item
        title={t('i18nLive.model')}
        subtitle={t(model.hint)}
        detail={model.label}
        icon={<RowIcon name="mic-outline" color={iconColor} />}
        onPress={chooseModel}
        testID="voice-model-picker"
      />
      <Item
        title={t('i18nLive.voice')}
        subtitle={t(timbre.hint)}
        detail={timbre.label}
        icon={<RowIcon name="musical-notes-outline" color={iconColor} />}
        onPress={chooseVoice}
        testID="voice-timbre-picker"
      />
      {isSignedOut && (
        <Item
          title={t('i18nLive.signInRequired')}
          subtitle={t('i18nLive.signInCallHint')}
          icon={<RowIcon name="log-in-outline" color={iconColor} />}
          testID="voice-signin-hint"
        />
      )}
    </ItemGroup>
  );
}

/**
 * The dialog's buttons get only a text and a handler, so the current choice is marked in the text:
 * `marked('A', true)` gives '✓ A'.
 */
const marked = (label: string, isCurrent: boolean) => (isCurrent ? `✓ ${label}` : label);

/** Lets the user choose the model that handles demanding tasks for the speaking one. */
function DelegateGroup({ machineId }: { machineId: string }) {
  const { textLink } = useUnistyles().theme.colors;
  // Null stands for the default model, which is what the first button of the dialog sets.
  const [delegateId, setDelegateId] = useSettingMutable('voiceDelegateProfileId');
  const { data, error } = useMachineProfiles(machineId);
  const profiles = data?.profiles ?? [];
  // Undefined in three cases: no id is stored, the profiles haven't arrived, or the stored id is
  // no longer among them.
  const delegate = profiles.find(({ id }) => id === delegateId);
  // False as soon as there is data, even if a later request failed; otherwise the text that
  // explains why there is none.
  const whyUnknown = !data && t(error ? 'wobbaSettings.catalogFailed' : 'wobbaSettings.catalogLoading');
  // The missing list matters only if an id is stored, since the default needs no name. With 'p1'
  // stored and no data yet, the subtitle says that the list is loading and the detail stays empty.
  // If the list arrives without 'p1', the row shows the default.
  const whyUnnamed = !!delegateId && whyUnknown;
  const choose = () => {
    // An empty list has two causes: it isn't loaded, which `whyUnknown` explains, or the machine
    // really has no profiles, and then `whyUnknown` is false and the second text applies.
    if (profiles.length === 0) {
      return Modal.alert(t('i18nLive.delegateModel'), whyUnknown || t('i18nLive.profilesMissing'));
    }
    // A profile without a name is listed by its id, as it is in the row below.
    Modal.alert(t('i18nLive.delegateModel'), t('i18nLive.delegatePrompt'), [
      { text: t('i18nLive.followDefault'), onPress: () => setDelegateId(null) },
      ...profiles.map(({ id, name }) => ({ text: name || id, onPress: () => setDelegateId(id) })),
    ]);
  };
  return (
    <ItemGroup
      title={t('i18nLive.delegation')}
      footer={t('i18nLive.delegationHint')}
      testID="section-voice-delegate"
    >
      <Item
        title={t('i18nLive.delegateModel')}
        subtitle={whyUnnamed || t(delegate ? 'i18nLive.delegateSelected' : 'i18nLive.delegateDefault')}
        detail={
          delegate ? delegate.name || delegate.id : whyUnnamed ? undefined : t('i18nLive.followDefault')
        }
        icon={<RowIcon name="rocket-outline" color={delegate && textLink} />}
        onPress={choose}
        testID="voice-delegate-profile-picker"
      />
    </ItemGroup>
  );
}

const styles = StyleSheet.create({
  // The groups' own margin would be added to the page's.
  groups: { marginHorizontal: -ui.space[4] },
});
