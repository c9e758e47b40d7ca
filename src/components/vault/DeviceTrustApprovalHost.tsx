/** Asks the user at this computer whether it may trust another device, one request after the other. */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { codeStyle, vaultDialogStyles } from '@/components/decisions/secret/vaultDialogStyles';
import { TextField } from '@/components/ui/FormField';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { showToast } from '@/components/ui/toast/toast';
import { useAction } from '@/hooks/useAction';
import { useDialogFocus } from '@/hooks/useDialogFocus';
import { listenLocalDaemon } from '@/platform/localDaemonEvents';
import { rpcCall } from '@/rpc/client';
import {
  isOfSameDevice,
  lastOfEachDevice,
  nextPending,
  type PendingPairing,
  parsePending,
} from '@/sync/vault/pendingPairings';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { asJsonObject } from '@/utils/json';
import { revealHidden } from '@/utils/revealHidden';
import { visibleInterval } from '@/utils/visibleInterval';

const POLL_MS = 5000;
const CODE_DIGITS = 6;
const PENDING = 'device-trust-pending';

export function DeviceTrustApprovalHost() {
  const { pending, now, refresh } = usePendingPairings();
  const [dismissed, setDismissed] = useState<ReadonlySet<string>>(new Set());
  const shown = nextPending(lastOfEachDevice(pending), dismissed, now);
  if (!shown) return null;
  const dismiss = () => {
    const settled = pending.filter((request) => isOfSameDevice(request, shown));
    setDismissed((current) => new Set([...current, ...settled.map(({ pairId }) => pairId)]));
  };
  return (
    <ApprovalDialog
      key={shown.pairId}
      request={shown}
      onClose={dismiss}
      onDecided={() => {
        dismiss();
        void refresh();
      }}
      refresh={refresh}
    />
  );
}

/** Follows the daemon's list. A refresh that fails changes nothing: the next one or an event repairs it. */
function usePendingPairings() {
  const [list, setList] = useState<{ pending: readonly PendingPairing[]; now: number }>(() => ({
    pending: [],
    now: Date.now(),
  }));
  const [refresh] = useState(() => async () => {
    const answer = await rpcCall(PENDING, {}).catch(() => null);
    const { success, data } = asJsonObject(answer);
    const now = Date.now();
    setList((current) => ({ now, pending: success === true ? parsePending(data) : current.pending }));
  });
  useEffect(() => {
    void refresh();
    const handleEvent = ({ payload }: { payload: unknown }) =>
      setList({ pending: parsePending(payload), now: Date.now() });
    // Without events, polling finds the requests too.
    const listening = Promise.resolve(listenLocalDaemon(PENDING, handleEvent)).catch(() => () => {});
    const stopPolling = visibleInterval(() => void refresh(), POLL_MS);
    return () => {
      stopPolling();
      void listening.then((stop) => stop());
    };
  }, [refresh]);
  return { ...list, refresh };
}

function ApprovalDialog({
  request: { pairId, deviceName },
  onClose,
  onDecided,
  refresh,
}: {
  request: PendingPairing;
  onClose: () => void;
  onDecided: () => void;
  refresh: () => Promise<void>;
}) {
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  const { run, busy } = useAction();
  const field = useDialogFocus();
  const isComplete = code.length === CODE_DIGITS;

  const decide = (approve: boolean) => {
    setError('');
    void run(
      async () => {
        const answer = await rpcCall('device-trust-approve', { pairId, sas: code, approve }).catch(
          async (failure: unknown) => {
            // A decision whose answer was lost takes the request off the list, and closes the dialog.
            await refresh();
            throw failure;
          },
        );
        return { isAccepted: asJsonObject(answer).success === true };
      },
      {
        onDone: ({ isAccepted }) => {
          if (approve && !isAccepted) showToast({ type: 'error', title: t('i18nLive.trustFailed') });
          onDecided();
        },
        onFailure: (failure) => setError(failureWords(failure)),
      },
    );
  };

  return (
    <AppModal visible variant="center" avoidKeyboard onClose={onClose}>
      <AppModalHeader title={t('i18nLive.trustTitle')} onClose={onClose} />
      <AppModalBody contentContainerStyle={vaultDialogStyles.body}>
        <Text style={vaultDialogStyles.text}>
          {t('i18nLive.deviceRequest', { name: revealHidden(deviceName) || t('i18nWobba.unnamedDevice') })}
        </Text>
        <Text style={vaultDialogStyles.message}>{t('i18nLive.trustHint')}</Text>
        <TextField
          ref={field}
          accessibilityLabel={t('i18nLive.trustHint')}
          value={code}
          onChangeText={(text) => setCode(text.replace(/\D/g, '').slice(0, CODE_DIGITS))}
          onSubmitEditing={() => {
            if (isComplete) decide(true);
          }}
          editable={!busy}
          placeholder="000000"
          inputMode="numeric"
          autoComplete="off"
          containerStyle={styles.field}
          style={styles.code}
          testID="device-trust-code"
        />
        {error !== '' && <FailureText>{error}</FailureText>}
      </AppModalBody>
      <AppModalFooter>
        <ModalButton
          label={t('i18nLive.decline')}
          variant="secondary"
          disabled={busy}
          onPress={() => decide(false)}
          testID="device-trust-reject"
        />
        <ModalButton
          label={t(busy ? 'i18nLive.busy' : 'i18nLive.approve')}
          disabled={busy || !isComplete}
          onPress={() => decide(true)}
          testID="device-trust-approve"
        />
      </AppModalFooter>
    </AppModal>
  );
}

const CODE_SIZE = 28;

const styles = StyleSheet.create((theme) => ({
  field: { minHeight: 56 },
  code: { ...codeStyle(CODE_SIZE), color: theme.colors.text },
}));
