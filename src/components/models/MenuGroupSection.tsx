/** The models of one source in a menu, below the source's remaining quota. */
import { type ReactElement, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GrowingRows } from '@/components/ui/GrowingRows';
import { touchSize } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { QuotaView } from '@/sync/models/quotaView';
import type { SourceQuotaLine } from '@/sync/models/sourceQuota';
import { startsCollapsed } from '@/sync/models/usageRows';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { QuotaLink, QuotaRows, QuotaSummaryText } from './quota/QuotaRows';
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
  const { textSecondary } = useUnistyles().theme.colors;
  const [isOpen, setOpen] = useState(!startsCollapsed(count, holdsCurrent));
  const [hadCurrent, setHadCurrent] = useState(holdsCurrent);
  if (hadCurrent !== holdsCurrent) {
    setHadCurrent(holdsCurrent);
    if (holdsCurrent) setOpen(true);
  }
  const hasRows = quota && (quota.rows.length > 0 || !!quota.balance || !!quota.note);
  const summary = isOpen && hasRows ? null : quota?.summary;
  return (
    <View style={styles.group}>
      <View style={styles.line}>
        <PlainPressable
          aria-expanded={isOpen}
          feedback="fill"
          onPress={() => setOpen(!isOpen)}
          style={styles.header}
          testID={testID}
        >
          <Text style={styles.title}>{title}</Text>
          {summary && <QuotaSummaryText summary={summary} />}
          {quotaLine && (
            <QuotaText color={quotaLine.color} style={semiBoldText()}>
              {quotaLine.text}
            </QuotaText>
          )}
          <Text style={styles.count}>{count}</Text>
          <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={16} color={textSecondary} />
        </PlainPressable>
        {/* A screen reader would not find it within the pressable line. */}
        {summary?.retry && onQuotaRetry && <QuotaLink label={t('modelV4.qRetry')} onPress={onQuotaRetry} />}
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
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  header: {
    flex: 1,
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  title: {
    ...ui.type.caption,
    ...semiBoldText(),
    flexGrow: 1,
    flexShrink: 1,
    color: theme.colors.textSecondary,
  },
  count: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
