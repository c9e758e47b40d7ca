/** STAND-IN: the list of a machine's message sources is not built yet, and only the page's title shows. */
import type { ReactNode } from 'react';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import type { RouteDetail } from '@/hooks/useRouteDetail';

export type InboxSourcesManagerProps = {
  /** The source whose details take the place of the list. */
  detail: RouteDetail;
  /** Scrolls with the list. */
  header?: ReactNode;
};

export function InboxSourcesManager({ header }: InboxSourcesManagerProps) {
  return <ContentColumn>{header}</ContentColumn>;
}
