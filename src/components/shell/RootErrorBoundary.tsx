/** What stands in place of a screen that failed while it was drawn. */
import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { hideSplash } from '@/platform/splash';
import { t } from '@/text';
import { frontendLog } from '@/utils/tauri';
import { FailureView } from './FailureView';

export function RootErrorBoundary({ error, retry }: ErrorBoundaryProps) {
  useEffect(() => {
    frontendLog(`[screen] ${error.stack ?? error}`, 'error');
    hideSplash();
  }, [error]);
  return <FailureView title={t('errors.unknownError')} detail={error.message} retry={retry} />;
}
