/**
 * The dialog for an update of the desktop app. It covers the offer, the download, the restart, and problems
 * with them.
 */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { PercentBar } from '@/components/ui/PercentBar';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { DialogContent } from '@/modal/DialogContent';
import { type ApplyFailure, DOWNLOADED, type InstallBlocked } from '@/sync/store/desktopUpdateStatus';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { UpdateBadge, type UpdateStage } from './UpdateBadge';
import { installBlockedReasonLabel } from './updateNotice';

type DesktopUpdateModalProps = {
  visible: boolean;
  version?: string;
  notes?: string;
  downloading: boolean;
  progress?: number;
  error?: string | null;
  installBlocked: InstallBlocked | null;
  applyFailure: ApplyFailure | null;
  onClose: () => void;
  onConfirm: () => void;
};

const TITLES = {
  available: 'updateBanner.desktopUpdateAvailable',
  downloading: 'updateBanner.downloadingGeneric',
  ready: 'updateBanner.readyToRestart',
  failed: 'updateBanner.desktopUpdateNotApplied',
} as const;

export function DesktopUpdateModal(props: DesktopUpdateModalProps) {
  const { visible, onClose, installBlocked, downloading, error } = props;
  return (
    <AppModal
      visible={visible}
      onClose={onClose}
      variant="center"
      width={installBlocked ? 460 : 420}
      dismissOnBackdrop={!downloading}
    >
      {installBlocked ? (
        <Blocked {...installBlocked} error={error} onClose={onClose} />
      ) : (
        <Update {...props} />
      )}
    </AppModal>
  );
}

function Blocked({
  reason,
  bundlePath,
  error,
  onClose,
}: InstallBlocked & Pick<DesktopUpdateModalProps, 'error' | 'onClose'>) {
  return (
    <>
      <AppModalHeader title={t('updateBanner.desktopInstallBlockedTitle')} onClose={onClose} />
      <DialogContent message={t('updateBanner.desktopInstallBlockedBody')}>
        <Text selectable style={styles.small}>
          {`${installBlockedReasonLabel(reason)} · ${bundlePath}`}
        </Text>
        <ErrorLine error={error} />
      </DialogContent>
      <AppModalFooter>
        <ModalButton label={t('common.ok')} onPress={onClose} />
      </AppModalFooter>
    </>
  );
}

function Update(props: DesktopUpdateModalProps) {
  const { version, notes, progress, error, applyFailure, onClose, onConfirm } = props;
  const stage = stageOf(props);
  const isRunning = stage === 'downloading';
  const isOffer = stage === 'available' || stage === 'failed';
  return (
    <>
      <AppModalHeader title={t(TITLES[stage])} onClose={isRunning ? undefined : onClose} />
      <DialogContent>
        <View style={styles.row}>
          <UpdateBadge stage={stage} />
          <View style={styles.words}>
            {stage === 'failed' && applyFailure && <NotApplied {...applyFailure} />}
            {isOffer && !!version && <Text style={styles.version}>{`v${version}`}</Text>}
            {isOffer && !!notes && (
              <Text selectable style={styles.text}>
                {notes}
              </Text>
            )}
            {isRunning ? <Progress percent={progress} /> : <ErrorLine error={error} />}
          </View>
        </View>
      </DialogContent>
      {!isRunning && (
        <AppModalFooter>
          {isOffer && <ModalCancelButton onPress={onClose} />}
          {stage === 'available' && (
            <ModalButton label={t('updateBanner.confirmUpdate')} onPress={onConfirm} />
          )}
          {stage === 'failed' && !!version && (
            <ModalButton label={t('updateBanner.desktopUpdateRetry')} onPress={onConfirm} />
          )}
          {stage === 'ready' && <ModalButton label={t('updateBanner.restartNow')} onPress={onConfirm} />}
        </AppModalFooter>
      )}
    </>
  );
}

function stageOf({ downloading, progress, applyFailure }: DesktopUpdateModalProps): UpdateStage {
  if (downloading) return 'downloading';
  if (progress === DOWNLOADED) return 'ready';
  return applyFailure ? 'failed' : 'available';
}

function NotApplied({ expectedVersion, actualVersion, reason }: ApplyFailure) {
  return (
    <>
      <FailureText style={semiBoldText()}>
        {t('updateBanner.desktopUpdateNotAppliedBody', { expected: expectedVersion, actual: actualVersion })}
      </FailureText>
      <Text selectable style={styles.text}>
        {t('updateBanner.desktopUpdateNotAppliedReason', { reason })}
      </Text>
    </>
  );
}

function Progress({ percent }: { percent: number | undefined }) {
  return (
    <>
      <PercentBar percent={percent} label={t('updateBanner.downloadingGeneric')} style={styles.track} />
      {percent !== undefined && <Text style={styles.small}>{`${Math.floor(percent)}%`}</Text>}
    </>
  );
}

function ErrorLine({ error }: { error?: string | null }) {
  return !!error && <FailureText>{error}</FailureText>;
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', gap: ui.space[4] },
  words: { flex: 1, minWidth: 0, justifyContent: 'center', gap: ui.space[2] },
  version: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  text: { ...ui.type.secondary, color: theme.colors.textSecondary },
  small: { ...ui.type.caption, color: theme.colors.textSecondary },
  track: { height: 5, backgroundColor: theme.colors.accent.subtle },
}));
