/** Starts a voice call with the persona of a conversation. */
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';
import { dial, getActiveCall, setMinimized } from '@/live/activeCall';
import { useLiveEnabled, useLiveWobbaEnabled } from '@/live/useFeatureGates';
import { Modal } from '@/modal/modalManager';
import { callDisabledMessage, describeCallFailure } from '@/sync/personas/texts/callTexts';
import { useWobbaForMainThread, useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

/** Returns null if the conversation isn't a persona's main one. */
export function useWobbaCall(sessionId: string | null): (() => void) | null {
  const wobba = useWobbaForMainThread(sessionId);
  const machineId = useWobbaMachineId();
  const enabled = useLiveEnabled(machineId);
  const takesPersonas = useLiveWobbaEnabled(machineId);
  const isAway = useIsMachineOnline(machineId) === false;
  if (!wobba) return null;

  const { id, name } = wobba;
  return () => {
    // A machine that has been offline since the app started hasn't reported whether it supports calls.
    if (isAway) return Modal.alert(t('i18nWobba.callFailed'), t('loadError.offline'));
    if (!enabled) return showCallsDisabled(name);
    const extra = takesPersonas ? { extra: { wobbaId: id } } : {};
    dial({ id, name }, { machineId, ...extra }).catch((error: unknown) => {
      const failure = errorText(error);
      frontendLog(`[wobba-call] dial failed: ${failure}`, 'warn');
      // Dialling also fails if a call with this persona is already active, for instance after a second press.
      if (getActiveCall()?.contact.id === id) return setMinimized(false);
      Modal.alert(t('i18nWobba.callFailed'), describeCallFailure(failure, name));
    });
  };
}

function showCallsDisabled(name: string): void {
  const title = t('i18nWobba.callOff');
  // Builds without voice settings leave it to the user's other devices to turn calls on.
  if (isRouteHiddenOnStorefront(settingsHref('voice'))) {
    Modal.alert(title, t('i18nWobba.callNotEnabled', { name }));
    return;
  }
  Modal.alert(title, callDisabledMessage(name), [
    { text: t('i18nWobba.cancel'), style: 'cancel' },
    { text: t('i18nWobba.settings'), onPress: () => navigateToSettings('voice') },
  ]);
}
