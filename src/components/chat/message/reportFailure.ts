import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { storage } from '@/sync/store/storage';
import type { AgentTextError } from '@/sync/transcript/records/normalizedMessage';
import { t } from '@/text';

/**
 * Opens the issue report for the machine of the conversation that shows the failure. The failure may be another
 * conversation's.
 */
export function reportFailure(shownIn: string, failure: { sessionId: string; error: AgentTextError }): void {
  const { sessions, localMachineId } = storage.getState();
  const machineId = sessions.get(shownIn)?.metadata?.machineId || localMachineId;
  if (!machineId) {
    Modal.alert(t('i18nSession.reportUnavailable'), t('i18nSession.machineMissing'));
    return;
  }
  void runAction(async () => {
    const { openReportIssue } = await import('../report/ReportIssueModal');
    openReportIssue({ machineId, ...failure });
  });
}
