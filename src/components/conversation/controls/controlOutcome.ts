import { Modal } from '@/modal';
import type { RuntimeControlOutcome, RuntimeControlResult } from '@/sync/ops/runtimeControls';
import { t } from '@/text';

/** Shows the outcome of a change, unless the agent simply applied it. */
export function showControlOutcome(label: string, { outcome, message }: RuntimeControlResult): void {
  if (outcome !== 'applied') Modal.alert(titleOf(outcome, label), message);
}

function titleOf(outcome: Exclude<RuntimeControlOutcome, 'applied'>, label: string): string {
  switch (outcome) {
    case 'restart_required':
      return t('i18nWobba.controlRestart', { label });
    case 'failed':
      return t('i18nWobba.controlFailed', { label });
    case 'unsupported':
      return t('i18nWobba.controlUnsupported', { label });
  }
}
