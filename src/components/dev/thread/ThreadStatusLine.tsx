import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { ComposerStatusLine } from '@/components/composer/agentInputTypes';
import { subscriptionVendorForModel } from '@/components/composer/composerModel';
import { QuotaPopover } from '@/components/models/quota/QuotaPopover';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** The status of the simple composer's conversation, and how full the model's context is. */
export function ThreadStatusLine({
  status: { text, color, dotColor, isPulsing, compressionInfo },
  showNorvoBalance = false,
  quotaMachineId,
  metadata,
}: {
  status: ComposerStatusLine;
  showNorvoBalance?: boolean;
  quotaMachineId?: string;
  metadata?: Metadata | null;
}) {
  const modelId = metadata?.proxyModelId || metadata?.modelId;
  const vendor = subscriptionVendorForModel(modelId);
  return (
    <View style={styles.line}>
      <StatusDot color={dotColor} isPulsing={isPulsing} />
      <Text numberOfLines={1} style={[styles.text, { color }]}>
        {text}
      </Text>
      {compressionInfo && (
        <Text numberOfLines={1} style={[styles.text, { color: compressionInfo.color }]}>
          {`• ${t('i18nSession.context')} ${compressionInfo.text}`}
        </Text>
      )}
      {(showNorvoBalance || vendor) && (
        <QuotaPopover
          machineId={quotaMachineId}
          showNorvoBalance={showNorvoBalance}
          showVendorQuota
          preferredVendor={vendor}
          currentModelId={modelId}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[2],
  },
  text: { ...ui.type.caption, flexShrink: 1 },
});
