/** The dialog that reports a failure: what goes into the diagnostics bundle, how far it is, and where it went. */
import { createStore, type StoreApi, useStore } from 'zustand';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { Modal } from '@/modal';
import { registerCustomFrame } from '@/modal/customFrames';
import {
  DEFAULT_DIAGNOSTICS_OPTIONS,
  type DiagnosticsOptions,
  type DiagnosticsRequest,
} from '@/sync/ops/diagnostics';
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

type ReportDraft = { options: DiagnosticsOptions; note: string };

export function openReportIssue(issue: ReportedIssue): void {
  // Kept outside the dialog: only the topmost one is mounted, and the alert of a failed run covers this one.
  const draft = createStore<ReportDraft>(() => ({ options: DEFAULT_DIAGNOSTICS_OPTIONS, note: '' }));
  Modal.show({ component: ReportIssueModal, props: { ...issue, draft } });
}

function ReportIssueModal({
  machineId,
  sessionId,
  error,
  draft,
  onClose,
}: ReportedIssue & { draft: StoreApi<ReportDraft>; onClose: () => void }) {
  const { stage, run, cancel } = useDiagnosticsRun(machineId);
  const { options, note } = useStore(draft);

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
      <ReportForm
        detail={detail}
        options={options}
        onOptions={(options) => draft.setState({ options })}
        note={note}
        onNote={(note) => draft.setState({ note })}
      />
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
