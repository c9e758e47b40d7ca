/** The dialog in which the user types a secret for a plugin on a machine. It leaves this device only sealed. */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import type { TextFieldProps } from '@/components/ui/FormField';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { SecretField } from '@/components/ui/SecretField';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useDialogFocus } from '@/hooks/useDialogFocus';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { announce } from '@/platform/announce';
import { deviceName } from '@/platform/deviceName';
import { viewElement } from '@/platform/viewElement';
import { apiSocket } from '@/sync/apiSocket';
import { isMachineThisComputer } from '@/sync/daemonTransport';
import { machineListHostPlugins } from '@/sync/hostPlugins/machinePlugins';
import { VAULT_PLUGIN_ID } from '@/sync/ops/profileCredentials';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { storage } from '@/sync/store/storage';
import { deviceTrustStore } from '@/sync/vault/deviceIdentity';
import { mayReplaceSecret } from '@/sync/vault/mayReplaceSecret';
import type { SecureInputRequest } from '@/sync/vault/secureInput';
import {
  createSecureInputRun,
  type SecureInputRun,
  type SecureInputState,
} from '@/sync/vault/secureInputRun';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { PresentationFailure } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { rememberEach } from '@/utils/remember';
import { revealHidden } from '@/utils/revealHidden';
import { codeStyle, vaultDialogStyles } from './vaultDialogStyles';

type SecureInputCompletion = {
  action: string;
  /** The plugin's own message, if it gave one. */
  message?: string;
};

type SecureInputPromptProps = {
  /** Null shows nothing. */
  request: SecureInputRequest | null;
  machineId: string;
  pluginId: string;
  onClose: () => void;
  /** Called before `onClose`. */
  onCompleted?: (completion: SecureInputCompletion) => void;
};

const WIDTH = 460;

let requests = 0;
const requestNumber = rememberEach((_request: SecureInputRequest) => ++requests);

/** Nothing typed for one request, machine or plugin may reach another: each has a dialog of its own. */
export function SecureInputPrompt({ request, ...rest }: SecureInputPromptProps) {
  const { machineId, pluginId } = rest;
  if (!request) return null;
  return <Dialog key={[requestNumber(request), machineId, pluginId].join(' ')} request={request} {...rest} />;
}

type DialogProps = SecureInputPromptProps & { request: SecureInputRequest };

function Dialog({ request, machineId, pluginId, onClose, onCompleted }: DialogProps) {
  const askingPlugin = useAskingPlugin(machineId, pluginId);
  const complete = useRef((_message: string | undefined) => {});
  useEffect(() => {
    complete.current = (message) => {
      onCompleted?.({ action: request.action, message });
      onClose();
    };
  });
  const [run] = useState(() =>
    createSecureInputRun({
      request,
      machineId,
      pluginId,
      ports: {
        rpc: (method, params) => apiSocket.machineRPC(machineId, method, params).catch(explainOffline),
        trust: deviceTrustStore(),
        isThisComputer: () => isMachineThisComputer(machineId),
        accountId: () => storage.getState().profile.id || null,
        deviceName,
        ...(pluginId === VAULT_PLUGIN_ID && {
          maySend: () => mayStore(machineId, request).catch(explainOffline),
        }),
      },
      onStored: (message) => complete.current(message),
    }),
  );
  useEffect(() => run.open(), [run]);
  const state = useStore(run.state);
  const { error, busy } = state;
  const close = () => {
    // What is on its way can't be taken back.
    if (!busy) onClose();
  };

  return (
    <AppModal visible variant="center" width={WIDTH} avoidKeyboard onClose={close}>
      <AppModalHeader
        title={request.title ?? t('i18nLive.secureInput')}
        subtitle={askingPlugin}
        onClose={close}
      />
      <AppModalBody contentContainerStyle={vaultDialogStyles.body}>
        {!!request.message && <Text style={vaultDialogStyles.message}>{request.message}</Text>}
        <Step request={request} isVault={!askingPlugin} run={run} state={state} />
        <Text style={vaultDialogStyles.note}>{t('i18nLive.securePrivacy')}</Text>
        {error !== null && <FailureText testID="secure-input-error">{errorWords(error)}</FailureText>}
      </AppModalBody>
      <Buttons request={request} run={run} state={state} onClose={close} />
    </AppModal>
  );
}

async function mayStore(machineId: string, { action, args, replaces }: SecureInputRequest): Promise<boolean> {
  return action !== 'set' || !!replaces || (await mayReplaceSecret(machineId, String(args?.id))) !== null;
}

/** Says who asks: all other words of the dialog may be a plugin's own, and pass for the vault's. */
function useAskingPlugin(machineId: string, pluginId: string): string | undefined {
  const isVault = pluginId === VAULT_PLUGIN_ID;
  const { data: name } = useKeyedLoad(isVault ? null : [machineId, pluginId], async ([machine, id]) => {
    const { plugins } = await machineListHostPlugins(machine);
    return plugins.find((plugin) => plugin.id === id)?.name;
  });
  return isVault ? undefined : t('i18nLive.forPlugin', { name: revealHidden(name?.trim() || pluginId) });
}

type PartProps = { request: SecureInputRequest; run: SecureInputRun; state: SecureInputState };

/** The current step: typing the value, or pairing this device first. */
function Step({ request, isVault, run, state }: PartProps & { isVault: boolean }) {
  const { handshake, pairing, value, confirmation, busy, error } = state;
  const submit = () => void run.submit();
  if (handshake || busy) {
    const usual = t(isVault ? 'i18nLive.masterPassword' : 'i18nLive.secureInput');
    const { placeholder = usual, confirmationPlaceholder } = request;
    const shared = { editable: !busy, onSubmitEditing: submit };
    return (
      <View style={styles.fields}>
        <DialogField
          {...shared}
          takesFocus
          value={value}
          onChangeText={(text) => run.state.setState({ value: text })}
          placeholder={placeholder}
          testID="secure-input-value"
        />
        {confirmationPlaceholder !== undefined && (
          <DialogField
            {...shared}
            value={confirmation}
            onChangeText={(text) => run.state.setState({ confirmation: text })}
            placeholder={confirmationPlaceholder}
            testID="secure-input-confirmation"
          />
        )}
      </View>
    );
  }
  if (pairing?.state === 'needed') {
    return (
      <Text style={vaultDialogStyles.text} testID="secure-input-pair-needed">
        {t('i18nLive.pairHint')}
      </Text>
    );
  }
  if (pairing) return <PairingCode code={pairing.code} isApproved={pairing.state === 'approved'} />;
  // The error says why there is no field.
  return error === null && <Text style={vaultDialogStyles.text}>{t('i18nLive.secureVerifying')}</Text>;
}

function PairingCode({ code, isApproved }: { code: string; isApproved: boolean }) {
  const title = t(isApproved ? 'i18nLive.pairAcceptedTitle' : 'i18nLive.pairCodeHint');
  // Screen readers would read out one large number.
  const digits = [...code].join(' ');
  useEffect(() => {
    announce(title);
    announce(digits);
  }, [title, digits]);
  return (
    <View ref={takeFocus} style={styles.pairing}>
      <Text style={vaultDialogStyles.text}>{title}</Text>
      <Text selectable role="img" aria-label={digits} style={styles.code} testID="secure-input-pair-code">
        {code}
      </Text>
      <Text style={[vaultDialogStyles.note, styles.centered]}>
        {t(isApproved ? 'i18nLive.pairAcceptedHint' : 'i18nLive.pairCompare')}
      </Text>
    </View>
  );
}

/** The button that had the focus disappears when the code comes. */
function takeFocus(view: unknown): void {
  const element = viewElement(view);
  if (!element) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}

function Buttons({ request, run, state, onClose }: PartProps & { onClose: () => void }) {
  const { pairing, handshake, busy, error, value } = state;
  if (pairing?.state === 'approved') {
    return (
      <AppModalFooter>
        <ModalButton
          label={t('i18nLive.pairNotAccepted')}
          variant="secondary"
          onPress={() => pairing.answer(false)}
          testID="secure-input-pair-refuse"
        />
        <ModalButton
          label={t('i18nLive.pairAccepted')}
          onPress={() => pairing.answer(true)}
          testID="secure-input-pair-accept"
        />
      </AppModalFooter>
    );
  }
  return (
    <AppModalFooter>
      {pairing?.state === 'needed' && (
        <ModalButton
          label={t('i18nLive.pairDevice')}
          disabled={pairing.isStarting}
          onPress={() => void run.pair()}
          testID="secure-input-pair"
        />
      )}
      {error !== null && !handshake && !busy && !pairing && (
        <ModalButton label={t('i18nLive.reverify')} variant="secondary" onPress={run.verify} />
      )}
      <ModalButton
        label={t('common.cancel')}
        variant="secondary"
        disabled={busy}
        onPress={onClose}
        testID="secure-input-cancel"
      />
      <ModalButton
        label={busy ? t('i18nLive.busy') : (request.submitLabel ?? t('i18nLive.confirm'))}
        disabled={busy || !handshake || !value}
        onPress={() => void run.submit()}
        testID="secure-input-submit"
      />
      {busy && <ActivityIndicator size="small" />}
    </AppModalFooter>
  );
}

function DialogField({ takesFocus = false, ...rest }: TextFieldProps & { takesFocus?: boolean }) {
  return <SecretField {...rest} ref={useDialogFocus(takesFocus)} />;
}

/** The error's own message names the machine by its id. */
function explainOffline(error: unknown): never {
  throw error instanceof MachineOfflineError ? new PresentationFailure('loadError.offline') : error;
}

function errorWords(error: NonNullable<SecureInputState['error']>): string {
  if (typeof error === 'string') return failureWords(error);
  if (error instanceof PresentationFailure) return error.message;
  return error.key === 'minLength'
    ? t('i18nLive.minLength', { count: error.count })
    : t(`i18nLive.${error.key}`);
}

const styles = StyleSheet.create((theme) => ({
  fields: { gap: ui.space[3] },
  pairing: { gap: ui.space[3], alignItems: 'center', _web: { outlineStyle: 'none' } },
  centered: { textAlign: 'center' },
  code: { ...codeStyle(32), color: theme.colors.text },
}));
