import type { ActionOptions } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { OutcomeUnknownError } from '@/sync/api/hostedPayments';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

/** Shows the failure under this title, or says that the outcome is unknown. */
export function showHostedFailure(title: string): NonNullable<ActionOptions<unknown>['onFailure']> {
  return (error) =>
    error instanceof OutcomeUnknownError
      ? Modal.alert(t('i18nSettings.outcomeUnknown'), t('i18nSettings.outcomeUnknownHint'))
      : Modal.alert(title, failureText(error));
}
