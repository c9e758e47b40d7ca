import type { ReactNode } from 'react';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { t } from '@/text';
import { ListNote } from './ListNotes';

/** A row that throws leaves a note in its place until `content` changes, and the rest of the chat goes on. */
export function RowBoundary({ content, children }: { content: unknown; children: ReactNode }) {
  return (
    <ErrorBoundary content={content} fallback={<FailedRowNote />}>
      {children}
    </ErrorBoundary>
  );
}

function FailedRowNote() {
  return <ListNote text={t('chatList.rowFailed')} />;
}
