/** The account's balance, as a card of the settings home and as a smaller one in the settings sidebar. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { QuotaText } from '@/components/models/quota/QuotaText';
import type { BalanceTone } from '@/components/models/quota/yuan';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';
import { semiBoldText } from '@/theme/typography';
import { SIDEBAR_ROW_INSET, SIDEBAR_ROW_PADDING } from '../sidebar/sidebarRowStyle';
import { type QuotaCardProps, quotaCardModel } from './quotaCardModel';

export function SettingsQuotaCard({ compact = false, ...props }: QuotaCardProps & { compact?: boolean }) {
  const { colors } = useUnistyles().theme;
  const model = quotaCardModel(props);
  if (!model) return null;

  const topUp = (
    <Button size="compact" label={model.actionLabel} onPress={props.onTopUp} testID="settings-quota-topup" />
  );
  const balance = (
    <QuotaText
      color={balanceColor(model.balanceTone, colors)}
      numberOfLines={1}
      style={[styles.balance, compact ? ui.type.heading : ui.type.title]}
      testID="settings-quota-balance"
    >
      {model.balanceText}
    </QuotaText>
  );

  if (compact) {
    return (
      <View style={styles.compactCard} testID="settings-quota-card">
        <View style={styles.fill}>
          <Text numberOfLines={1} style={styles.caption}>
            {model.title}
          </Text>
          {balance}
        </View>
        {topUp}
      </View>
    );
  }
  return (
    <View style={styles.column}>
      <View style={styles.card} testID="settings-quota-card">
        <View style={styles.header}>
          <Icon name="wallet-outline" size={16} color={colors.textSecondary} />
          <Text style={styles.title}>{model.title}</Text>
          {topUp}
        </View>
        {balance}
        {model.detailText && <Text style={styles.caption}>{model.detailText}</Text>}
      </View>
    </View>
  );
}

function balanceColor(tone: BalanceTone, colors: ThemeColors): string | null {
  switch (tone) {
    case 'critical':
      return colors.warningCritical;
    case 'low':
      return colors.box.warning.border;
    case 'normal':
      return null;
  }
}

const styles = StyleSheet.create((theme) => ({
  column: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    paddingTop: ui.space[4],
    paddingHorizontal: ui.space[4],
  },
  card: {
    gap: ui.space[1],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.bodySmall, ...semiBoldText(), flex: 1, color: theme.colors.textSecondary },
  balance: { ...semiBoldText(), color: theme.colors.text },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
  compactCard: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    marginHorizontal: SIDEBAR_ROW_INSET,
    paddingHorizontal: SIDEBAR_ROW_PADDING,
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.sidebar.card,
  },
  fill: { flex: 1, minWidth: 0 },
}));
