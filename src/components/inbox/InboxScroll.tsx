import type { ReactNode } from 'react';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import { usePullToRefresh } from '@/hooks/usePullToRefresh';
import { ui } from '@/theme/sizeTokens';

/** The scroll frame of the inbox's lists, with their title. */
export function InboxScroll({
  title,
  machineId,
  onRefresh,
  keyboard,
  children,
  testID,
}: {
  title: string;
  machineId: string | undefined;
  onRefresh: () => Promise<unknown>;
  /** Set for a list with a search field, which brings up the keyboard. */
  keyboard?: boolean;
  children: ReactNode;
  testID: string;
}) {
  const paddingBottom = useListEndInset() + ui.space[8];
  // While the chosen machine is off, the page works on another one.
  const otherMachine = useOtherMachineName(machineId);
  const { refreshControl, refreshButton } = usePullToRefresh(onRefresh);
  return (
    <ScreenScroll
      keyboard={keyboard}
      refreshControl={refreshControl}
      contentContainerStyle={{ paddingTop: ui.space[3], paddingBottom }}
      testID={testID}
    >
      <ContentColumn variant="wide">
        <PageTitleBlock title={title} subtitle={otherMachine} accessory={machineId && refreshButton} />
        {children}
      </ContentColumn>
    </ScreenScroll>
  );
}
