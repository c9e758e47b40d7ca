/** The dialog that reports a failure: what goes into the diagnostics bundle, how far it is, and where it went. */
import { useState } from 'react';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { Modal } from '@/modal';
import { registerCustomFrame } from '@/modal/customFrames';
import { DEFAULT_DIAGNOSTICS_OPTIONS, type DiagnosticsRequest } from '@/sync/ops/diagnostics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { classifyHumanError, headlineFor } from '../errors/humanError';
import { ReportForm } from './ReportForm';
import { ReportOutcome } from './ReportOutcome';
import { ReportProgress } from './ReportProgress';
import { useDiagnosticsRun } from './useDiagnosticsRun';

/** The width of the card, with the margins that the frame keeps beside it. */
const DIALOG_WIDTH = 460 + 2 * ui.space[4];

type ReportedIssue = {
  machineId: string;
  sessionId: string;
  error: { message: string; code?: string | null; turnId?: string | null; recoverable?: boolean };
};

export function openReportIssue(issue: ReportedIssue): void {
  Modal.show({ component: ReportIssueModal, props: issue });
}

function ReportIssueModal({ machineId, sessionId, error, onClose }: ReportedIssue & { onClose: () => void }) {
  const { stage, run, cancel } = useDiagnosticsRun(machineId);
  const [options, setOptions] = useState(DEFAULT_DIAGNOSTICS_OPTIONS);
  const [note, setNote] = useState('');

  if (stage.kind === 'busy') return <ReportProgress stage={stage} onCancel={cancel} />;
  if (stage.kind === 'done') return <ReportOutcome result={stage.result} onClose={onClose} />;

  const detail = error.code ? `${error.code} · ${error.message}` : error.message;
  const request: DiagnosticsRequest = {
    ...options,
    sessionId,
    turnId: error.turnId || undefined,
    errorCode: error.code || undefined,
    errorMessage: error.message,
    userNote: note.trim() || undefined,
  };
  return (
    <>
      <AppModalHeader
        title={t('humanError.reportIssue')}
        subtitle={headlineFor(classifyHumanError(detail))}
      />
      <ReportForm detail={detail} options={options} onOptions={setOptions} note={note} onNote={setNote} />
      <AppModalFooter>
        <ModalButton label={t('common.cancel')} variant="ghost" onPress={onClose} />
        <ModalButton
          label={t('diagnostics.saveLocally')}
          variant="secondary"
          onPress={() => run('save', request)}
          testID="report-issue-save"
        />
        <ModalButton
          label={t('diagnostics.uploadToDevelopers')}
          onPress={() => run('upload', request)}
          testID="report-issue-upload"
        />
      </AppModalFooter>
    </>
  );
}

registerCustomFrame(ReportIssueModal, ({ config, onClose }) => (
  <AppModal visible variant="center" width={DIALOG_WIDTH} avoidKeyboard onClose={onClose}>
    {config.draw(onClose)}
  </AppModal>
));
