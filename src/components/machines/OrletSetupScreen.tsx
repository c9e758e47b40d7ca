/** Connects a nearby home agent box to the Wi-Fi over Bluetooth, and adds it to the account. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { approveTerminalLink } from '@/auth/account/authAccountApprove';
import { getAccessToken } from '@/auth/tokenStorage';
import { useNavBack } from '@/components/navigation/navActions';
import { SETTINGS_DESTINATIONS } from '@/components/navigation/settingsDestinations';
import { withAccount } from '@/components/signIn/accountInWords';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { Modal } from '@/modal';
import { t } from '@/text';
import {
  BoxListStep,
  NetworkListStep,
  PasswordStep,
  SetupErrorStep,
  SetupProgressStep,
  SetupResultStep,
} from './orletSetup/OrletSetupSteps';
import { createOrletSetupFlow, type OrletSetupFlow } from './orletSetup/orletSetupFlow';
import { ORLET_SETUP_TEXTS as TEXTS } from './orletSetup/orletSetupTexts';
import { isScannedBox, noteScannedBox } from './orletSetup/scannedBox';
import { refreshMachines } from './refreshMachines';

const ACCOUNT = {
  accessToken: getAccessToken,
  confirm: (name: string) =>
    Modal.confirm(
      t('deviceApproval.confirmTitle'),
      withAccount(t('deviceApproval.confirmBoxMessage', { name })),
      {
        confirmText: t('deviceApproval.confirm'),
        cancelText: t('deviceApproval.cancel'),
      },
    ),
  approve: approveTerminalLink,
  refreshMachines,
};

export function OrletSetupScreen() {
  const { d } = useLocalSearchParams();
  const name = typeof d === 'string' && d ? d : null;
  // Scanning another code starts the setup again.
  return <OrletSetup key={name} name={name} />;
}

function OrletSetup({ name }: { name: string | null }) {
  const [scannedName] = useState(() => (name !== null && isScannedBox(name) ? name : null));
  const [flow] = useState(() => createOrletSetupFlow(ACCOUNT, scannedName));
  useEffect(() => {
    const leave = flow.start();
    return () => {
      noteScannedBox(null);
      leave();
    };
  }, [flow]);
  return (
    <SettingsPage {...SETTINGS_DESTINATIONS['orlet-setup'].meta} testID="screen-orlet-setup">
      <CurrentStep flow={flow} scannedName={scannedName} />
    </SettingsPage>
  );
}

function CurrentStep({ flow, scannedName }: { flow: OrletSetupFlow; scannedName: string | null }) {
  const state = useStore(flow.state);
  const goBack = useNavBack('/settings');
  switch (state.kind) {
    case 'scanning':
      return <BoxListStep boxes={state.boxes} scannedName={scannedName} onOpen={flow.open} />;
    case 'connecting':
      return <SetupProgressStep note={TEXTS.connecting(state.box.name)} />;
    case 'pick':
      return <NetworkListStep state={state} onChoose={flow.choose} onRescan={flow.rescan} />;
    case 'password':
      return (
        <PasswordStep
          ssid={state.network.ssid}
          onJoin={flow.submitPassword}
          onChooseAnother={flow.chooseAnother}
        />
      );
    case 'joining':
      return <SetupProgressStep note={TEXTS.joining(state.network.ssid)} />;
    case 'enrolling':
      return <SetupProgressStep note={state.note} testID="orlet-setup-enrolling" />;
    case 'done':
      return <SetupResultStep state={state} onFinish={goBack} />;
    case 'error':
      return <SetupErrorStep state={state} onRetry={flow.retry} />;
  }
}
