/** Replaces a screen that failed to render. */
import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { hideSplash } from '@/platform/splash';
import { t, useLanguage } from '@/text';
import { failureText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { FailureView } from './FailureView';

export function RootErrorBoundary({ error, retry }: ErrorBoundaryProps) {
  // This component replaces the root layout, so there is no `LanguageProvider` above it.
  useLanguage();
  useEffect(() => {
    frontendLog(`[screen] ${error.stack ?? error}`, 'error');
    hideSplash();
  }, [error]);
  return <FailureView title={t('errors.unknownError')} detail={failureText(error)} retry={retry} />;
}
