/** Shows the remaining quota for a conversation's model in a status row. Pressing it opens the details. */
import { memo } from 'react';
import { onDemand } from '@/components/ui/onDemand';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';

const ModelQuotaSummaryIndicator = onDemand(
  async () => (await import('./ModelQuotaSummaryIndicator')).ModelQuotaSummaryIndicator,
);
const NorvoBalanceIndicator = onDemand(
  async () => (await import('./NorvoBalanceIndicator')).NorvoBalanceIndicator,
);

export type QuotaPopoverProps = {
  /** The machine that reads the vendors' quotas. */
  machineId?: string | null;
  showNorvoBalance?: boolean;
  showVendorQuota?: boolean;
  /** The vendor whose subscription pays for the model. */
  preferredVendor?: string | null;
  currentModelId?: string | null;
  /** A text for a team's remaining quota. It replaces everything else. */
  modelQuotaSummary?: string | null;
  modelPickerGroup?: string | null;
  onSwitchModel?: () => void;
};

export const QuotaPopover = memo(function QuotaPopover({
  machineId = null,
  showNorvoBalance = true,
  showVendorQuota = true,
  preferredVendor = null,
  currentModelId = null,
  modelQuotaSummary,
  modelPickerGroup = null,
  onSwitchModel,
}: QuotaPopoverProps) {
  const summary = modelQuotaSummary?.trim();
  if (summary) {
    return (
      <ModelQuotaSummaryIndicator
        summary={summary}
        pickerGroup={modelPickerGroup}
        onSwitchModel={onSwitchModel}
      />
    );
  }
  const hasBalance = showNorvoBalance && moneySurfaceVisible();
  const vendor = showVendorQuota ? preferredVendor : null;
  if (!hasBalance && !vendor) return null;
  return (
    <NorvoBalanceIndicator
      machineId={machineId}
      hasBalance={hasBalance}
      vendor={vendor}
      modelId={currentModelId}
    />
  );
});
