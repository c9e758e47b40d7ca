import { useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { QUOTA_GREY } from '@/sync/models/quotaTexts';
import { tenantPoolQuota, tenantProviderName } from '@/sync/models/teamPoolQuota';
import { t } from '@/text';
import { QuotaNote, QuotaStatus, QuotaTitle } from './QuotaStatus';
import { QuotaText } from './QuotaText';

/** Shows a team's remaining quota for a shared model. */
export function ModelQuotaSummaryIndicator({
  summary,
  pickerGroup,
  onSwitchModel,
}: {
  summary: string;
  pickerGroup: string | null;
  onSwitchModel?: () => void;
}) {
  const [isOpen, setOpen] = useState(false);
  const quota = tenantPoolQuota(summary);
  const color = quota?.color === QUOTA_GREY ? undefined : quota?.color;
  const provider = tenantProviderName(pickerGroup);
  const lines = quota ? quota.allText.split(' · ') : [summary];
  const switchModel = () => {
    setOpen(false);
    onSwitchModel?.();
  };
  return (
    <QuotaStatus text={`• ${quota?.text ?? summary}`} color={color} isOpen={isOpen} onToggle={setOpen}>
      <QuotaTitle>{t('quota.remaining')}</QuotaTitle>
      {quota && (
        <QuotaText color={color} style={styles.reading}>
          {quota.text}
        </QuotaText>
      )}
      {lines.map((line) => (
        <QuotaNote key={line}>{line}</QuotaNote>
      ))}
      {provider && <QuotaNote>{t('quota.providedBy', { name: provider })}</QuotaNote>}
      {quota?.exhausted && onSwitchModel && (
        <Button label={`${t('quota.switchModel')} ›`} variant="secondary" onPress={switchModel} />
      )}
    </QuotaStatus>
  );
}

const styles = StyleSheet.create((theme) => ({
  reading: { color: theme.colors.text },
}));
