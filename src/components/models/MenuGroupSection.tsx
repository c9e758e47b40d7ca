/** The models of one source in a menu, below the source's remaining quota. */
import { type ReactElement, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { GrowingRows } from '@/components/ui/GrowingRows';
import { touchSize } from '@/components/ui/hitArea';
import type { QuotaView } from '@/sync/models/quotaView';
import type { SourceQuotaLine } from '@/sync/models/sourceQuota';
import { startsCollapsed } from '@/sync/models/usageRows';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { QuotaRows, QuotaSummaryText } from './quota/QuotaRows';
import { QuotaText } from './quota/QuotaText';

export function MenuGroupSection({
  title,
  count,
  holdsCurrent,
  quota = null,
  quotaLine,
  onQuotaRetry,
  onTopUp,
  children,
  testID,
}: {
  title: string;
  count: number;
  /** Whether the chosen model is among them. */
  holdsCurrent: boolean;
  /** The complete quota, for a menu with room for its rows. */
  quota?: QuotaView | null;
  /** The quota on one line, for a menu without that room. */
  quotaLine?: SourceQuotaLine | null;
  onQuotaRetry?: () => void;
  onTopUp?: () => void;
  children: ReactElement[];
  testID: string;
}) {
  const [isOpen, setOpen] = useState(!startsCollapsed(count, holdsCurrent));
  const [hadCurrent, setHadCurrent] = useState(holdsCurrent);
  if (hadCurrent !== holdsCurrent) {
    setHadCurrent(holdsCurrent);
    if (holdsCurrent) setOpen(true);
  }
  const hasRows = quota && (quota.rows.length > 0 || !!quota.balance || !!quota.note);
  return (
    <View style={styles.group}>
      <View style={styles.header}>
        <DisclosureRow
          label={`${title} · ${count}`}
          isOpen={isOpen}
          onPress={() => setOpen(!isOpen)}
          style={styles.title}
          labelStyle={semiBoldText()}
          testID={testID}
        />
        {quota && !(isOpen && hasRows) && <QuotaSummaryText view={quota} onRetry={onQuotaRetry} />}
        {quotaLine && (
          <QuotaText color={quotaLine.color} style={styles.line}>
            {quotaLine.text}
          </QuotaText>
        )}
      </View>
      {isOpen && quota && <QuotaRows view={quota} onTopUp={onTopUp} />}
      {isOpen && <GrowingRows>{children}</GrowingRows>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  group: {
    paddingTop: ui.space[2],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  // If there is no room beside the title, the quota wraps below it: "Used up" must not be cut off.
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    paddingRight: ui.space[3],
    paddingBottom: ui.space[1],
  },
  line: { ...semiBoldText(), marginLeft: 'auto', paddingLeft: ui.space[3], textAlign: 'right' },
  title: { minHeight: touchSize(ui.control.compact), flexGrow: 1, flexShrink: 1 },
}));
