import { Modal } from '@/modal';
import { storage } from '@/sync/store/storage';
import type { AgentTextError } from '@/sync/transcript/records/normalizedMessage';
import { t } from '@/text';
import { openReportIssue } from '../report/ReportIssueModal';

/** Opens the issue report on the machine of the conversation that shows the failure, which may be another one's. */
export function reportFailure(shownIn: string, failure: { sessionId: string; error: AgentTextError }): void {
  const { sessions, localMachineId } = storage.getState();
  const machineId = sessions.get(shownIn)?.metadata?.machineId || localMachineId;
  if (machineId) openReportIssue({ machineId, ...failure });
  else Modal.alert(t('i18nSession.reportUnavailable'), t('i18nSession.machineMissing'));
}
