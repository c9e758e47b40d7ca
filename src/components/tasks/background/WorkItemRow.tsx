/** An item of background work, with buttons to open and stop it. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { BackgroundWorkItem } from '@/sync/ops/workItems';
import { displayTaskTitle } from '@/sync/tasks/taskTitles';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { workItemElapsed, workItemKindLabel, workItemStatusLook } from './workItemRowTexts';

export function WorkItemRow({
  item,
  nowMs,
  isStopping,
  onOpenThread,
  onStop,
}: {
  item: BackgroundWorkItem;
  nowMs: number;
  isStopping: boolean;
  onOpenThread?: (threadId: string) => void;
  onStop: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const look = workItemStatusLook(item.status, colors);
  const { threadId, subtitle, createdAt } = item;
  const open = threadId && onOpenThread ? () => onOpenThread(threadId) : undefined;
  const canStop = item.status === 'running' && item.stopAction !== null;
  const testID = (part: string) => `work-item-${part}-${item.kind}-${item.id}`;
  return (
    <PlainPressable feedback="fill" onPress={open} style={styles.row} testID={testID('row')}>
      <Icon name={look.icon} size={20} color={look.color} />
      <View style={styles.content}>
        <Text numberOfLines={1} style={styles.title} testID={testID('title')}>
          {displayTaskTitle(item.title, Date.parse(createdAt)) || item.id}
        </Text>
        {subtitle && (
          <Text numberOfLines={2} style={styles.subtitle} testID={testID('subtitle')}>
            {subtitle}
          </Text>
        )}
        <View style={styles.facts}>
          <Text style={[styles.status, { color: inkOf(look.color, colors) }]} testID={testID('status')}>
            {look.label}
          </Text>
          <Text style={styles.fact} testID={testID('kind')}>{`• ${workItemKindLabel(item.kind)}`}</Text>
          <Text style={styles.fact}>{`• ${workItemElapsed(item, nowMs)}`}</Text>
        </View>
        {(open || canStop) && (
          <View style={styles.buttons}>
            {open && (
              <Button
                label={t('i18nWobba.open')}
                size="compact"
                variant="secondary"
                onPress={open}
                testID={testID('open')}
              />
            )}
            {canStop && (
              <Button
                label={isStopping ? t('i18nWobba.stopping') : t('i18nWobba.stop')}
                size="compact"
                variant="destructive"
                disabled={isStopping}
                loading={isStopping}
                onPress={onStop}
                testID={testID('stop')}
              />
            )}
          </View>
        )}
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
  },
  content: { flex: 1, minWidth: 0, gap: 2 },
  title: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[1] },
  status: { ...ui.type.caption, ...semiBoldText() },
  fact: { ...ui.type.caption, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', gap: ui.space[2], marginTop: ui.space[2] },
}));
