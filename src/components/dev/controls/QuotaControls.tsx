/** The remaining quota of each model source on a made-up machine. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { QuotaRows, QuotaSummaryText } from '@/components/models/quota/QuotaRows';
import { Text } from '@/components/ui/Text';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import { buildSources, wobbaPickerData } from '@/sync/models/modelSources';
import { sourceQuotaView } from '@/sync/models/quotaView';
import { vendorQuotasOf } from '@/sync/models/vendorQuota';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ControlSection } from './ControlSection';

const HOUR_S = 3600;

export function QuotaControls() {
  const [{ data, sources, now }] = useState(() => makeUp(Date.now()));
  const [pressed, setPressed] = useState('');
  return (
    <ControlSection title="Quotas of model sources">
      <View style={styles.list}>
        {sources.map((source) => {
          const view = sourceQuotaView(source, data, now);
          return (
            <View key={source.key}>
              <View style={styles.header}>
                <Text style={styles.title}>{source.title}</Text>
                {view && <QuotaSummaryText view={view} onRetry={() => setPressed('Retry')} />}
              </View>
              {view && <QuotaRows view={view} now={now} onTopUp={() => setPressed('Top up')} />}
            </View>
          );
        })}
      </View>
      <Text>{pressed && `Pressed: ${pressed}`}</Text>
    </ControlSection>
  );
}

function makeUp(now: number) {
  const inHours = (hours: number) => Math.round(now / 1000) + hours * HOUR_S;
  const weekly = { usedPercent: 64, resetsAt: inHours(80), restorePercent: 20 };
  const vendorQuota = vendorQuotasOf({
    vendorQuota: {
      claude: {
        windows: {
          fiveHour: { usedPercent: 100, resetsAt: inHours(0.7) },
          weekly,
          weeklyOpus: { usedPercent: 93, resetsAt: inHours(80) },
        },
        credits: { hasCredits: true, balance: 2500 },
      },
      codex: { windows: { weekly } },
      antigravity: { error: 'No access' },
    },
  });
  const profiles = [
    { id: 'sub-claude:oak' },
    { id: 'sub-codex:elm' },
    { id: 'sub-antigravity:ash' },
    { id: 'proxy-fir', isProxy: true },
    { id: 'proxy-yew', isProxy: true, pickerGroup: 'Garden club (62% left this week)' },
    { id: 'own', quotaUnsupported: true },
  ].map((profile) => LlmProfileSchema.parse(profile));
  const managedBalanceStatus = { balanceYuan: 4.2, totalTopUp: 250, totalUsed: 245.8 };
  const data = { ...wobbaPickerData(profiles, null, true), vendorQuota, managedBalanceStatus };
  return { data, sources: buildSources(data), now };
}

const styles = StyleSheet.create((theme) => ({
  list: { maxWidth: 340, gap: ui.space[3] },
  header: { flexDirection: 'row', gap: ui.space[3], paddingHorizontal: ui.space[3] },
  title: {
    ...ui.type.caption,
    ...semiBoldText(),
    flexGrow: 1,
    maxWidth: '60%',
    color: theme.colors.textSecondary,
  },
}));
