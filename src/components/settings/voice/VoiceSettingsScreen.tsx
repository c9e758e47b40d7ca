/** Switches calls on and off for the personas' computer, and lets the user choose the model and voice. */
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { AddMachineButton } from '@/components/machines/readiness/AddMachineButton';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { ChoiceMenu } from '@/components/ui/popover/ChoiceMenu';
import { Switch } from '@/components/ui/Switch';
import { useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useMachineProfiles } from '@/hooks/useMachineModels';
import { LIVE_CAPABILITY } from '@/live/featureGates';
import { useFeatureBlockReason, useLiveEnabled } from '@/live/useFeatureGates';
import { resolveVoiceModel, resolveVoiceTimbre, VOICE_MODELS, type VoiceTimbre } from '@/live/voiceCatalogue';
import { Modal } from '@/modal/modalManager';
import { machineInWords } from '@/sync/machines/machineInWords';
import { machineSetFeatureFlag } from '@/sync/ops/plugins';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useDaemonCapabilityStatus, useIsMachineOnline } from '@/sync/store/machineHooks';
import { useSettingMutable } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';

/** Wide enough for the longest name of a model. */
const MENU_WIDTH = 320;

export function VoiceSettingsScreen() {
  const machineId = useWobbaMachineId();
  const isNamed = useStorage((state) => machineInWords(state, machineId) !== '');
  const isEnabled = useLiveEnabled(machineId);
  const isSignedOut = !useIsSignedIn();
  if (!machineId) {
    return (
      <ItemList testID="screen-settings-voice">
        <OnceMachinesKnown>
          <CenteredNotice icon="call-outline" title={t('i18nLive.calls')} hint={t('i18nLive.callsHint')}>
            <View>
              <AddMachineButton />
            </View>
          </CenteredNotice>
        </OnceMachinesKnown>
      </ItemList>
    );
  }
  return (
    <ItemList testID="screen-settings-voice">
      <ItemGroup
        title={isNamed && <PageMachineName machineId={machineId} />}
        footer={t('i18nLive.callsHint')}
        testID="section-voice-call"
      >
        <CallsItem machineId={machineId} isEnabled={isEnabled} />
      </ItemGroup>
      {isEnabled && (
        <>
          <VoiceGroup isSignedOut={isSignedOut} />
          <DelegateGroup machineId={machineId} />
        </>
      )}
    </ItemList>
  );
}

/** The switch shows what the machine reports, so that it moves only after the machine has confirmed the change. */
function CallsItem({ machineId, isEnabled }: { machineId: string; isEnabled: boolean }) {
  const { textLink } = useUnistyles().theme.colors;
  const blockReason = useFeatureBlockReason(LIVE_CAPABILITY, machineId);
  const isUnknown = useDaemonCapabilityStatus(machineId, LIVE_CAPABILITY) === 'unknown';
  const isAway = useIsMachineOnline(machineId) === false;
  const { run, busy } = useAction({ key: machineId });
  const subtitle = () => {
    if (isEnabled) return t('i18nLive.enabled');
    if (isUnknown) return t(isAway ? 'loadError.offline' : 'i18nLive.loading');
    return t(blockReason === 'account-not-allowed' ? 'i18nLive.accountNotAllowed' : 'i18nLive.disabled');
  };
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

function VoiceGroup({ isSignedOut }: { isSignedOut: boolean }) {
  const { chevron } = useUnistyles().theme.colors.groupped;
  const [modelId, setModelId] = useSettingMutable('voiceModel');
  const [timbreId, setTimbreId] = useSettingMutable('voiceTimbre');
  const model = resolveVoiceModel(modelId);
  const timbre = resolveVoiceTimbre(model, timbreId);
  const iconColor = isSignedOut ? chevron : undefined;
  return (
    <ItemGroup
      title={t('i18nLive.voiceModel')}
      footer={t(isSignedOut ? 'i18nLive.credentialsHint' : 'i18nLive.modelHint')}
      testID="section-voice-model"
    >
      <ChoiceItem
        title={t('i18nLive.model')}
        subtitle={labelled(model)}
        icon={<RowIcon name="mic-outline" color={iconColor} />}
        choices={VOICE_MODELS.map(({ id, label }) => ({ key: id, label }))}
        chosen={model.id}
        onChoose={(id) => {
          if (id === model.id) return;
          setModelId(id);
          // The voices depend on the model.
          setTimbreId(null);
        }}
        testID="voice-model-picker"
      />
      <ChoiceItem
        title={t('i18nLive.voice')}
        subtitle={labelled(timbre)}
        icon={<RowIcon name="musical-notes-outline" color={iconColor} />}
        choices={model.timbres.map((choice) => ({ key: choice.id, label: labelled(choice) }))}
        chosen={timbre.id}
        onChoose={(id) => setTimbreId(id === model.timbres[0].id ? null : id)}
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

/** The names of models and voices are long, so a value at the end of the row would not fit on a phone. */
const labelled = ({ label, hint }: Pick<VoiceTimbre, 'label' | 'hint'>) => `${label} · ${t(hint)}`;

/** Lets the user choose the model that handles demanding tasks for the speaking one. */
function DelegateGroup({ machineId }: { machineId: string }) {
  const { textLink } = useUnistyles().theme.colors;
  const [delegateId, setDelegateId] = useSettingMutable('voiceDelegateProfileId');
  const { data, error } = useMachineProfiles(machineId);
  const choices = (data?.profiles ?? []).map(({ id, name }) => ({ key: id, label: name || id }));
  const delegate = choices.find(({ key }) => key === delegateId);
  const whyUnknown = !data && t(error ? 'wobbaSettings.catalogFailed' : 'wobbaSettings.catalogLoading');
  return (
    <ItemGroup
      title={t('i18nLive.delegation')}
      footer={t('i18nLive.delegationHint')}
      testID="section-voice-delegate"
    >
      <ChoiceItem
        title={t('i18nLive.delegateModel')}
        subtitle={delegate?.label ?? ((delegateId && whyUnknown) || t('i18nLive.delegateDefault'))}
        icon={<RowIcon name="rocket-outline" color={delegate && textLink} />}
        choices={[{ key: null, label: t('i18nLive.followDefault') }, ...choices]}
        chosen={delegate?.key ?? null}
        onChoose={setDelegateId}
        emptyText={choices.length === 0 ? whyUnknown || t('i18nLive.profilesMissing') : undefined}
        testID="voice-delegate-profile-picker"
      />
    </ItemGroup>
  );
}

function ChoiceItem<Key extends string | null>({
  title,
  subtitle,
  icon,
  emptyText,
  testID,
  ...menu
}: {
  title: string;
  subtitle: string;
  icon: ReactNode;
  choices: readonly { key: Key; label: string }[];
  chosen: Key;
  onChoose: (key: Key) => void;
  /** Shown in an alert if there are no choices. */
  emptyText?: string;
  testID: string;
}) {
  const anchor = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View ref={anchor}>
      <Item
        title={title}
        subtitle={subtitle}
        icon={icon}
        onPress={() => (emptyText ? Modal.alert(title, emptyText) : setIsOpen(true))}
        testID={testID}
      />
      <ChoiceMenu
        {...menu}
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setIsOpen(false)}
        width={MENU_WIDTH}
        testID={`${testID}-menu`}
      />
    </View>
  );
}
