/** In a status row: what is left for the model of a conversation. A press shows the details. */
import { memo } from 'react';
import { onDemand } from '@/components/ui/onDemand';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';

const TeamQuotaStatus = onDemand(async () => (await import('./TeamQuotaStatus')).TeamQuotaStatus);
const AccountQuotaStatus = onDemand(async () => (await import('./AccountQuotaStatus')).AccountQuotaStatus);

export type QuotaPopoverProps = {
  /** The machine that reads the quotas of vendors. */
  machineId?: string | null;
  showNorvoBalance?: boolean;
  showVendorQuota?: boolean;
  /** With whom the user has the subscription that pays for the model. */
  preferredVendor?: string | null;
  currentModelId?: string | null;
  /** What a team has left, in words. It takes the place of all others. */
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
    return <TeamQuotaStatus summary={summary} pickerGroup={modelPickerGroup} onSwitchModel={onSwitchModel} />;
  }
  const hasBalance = showNorvoBalance && moneySurfaceVisible();
  const vendor = showVendorQuota ? preferredVendor : null;
  if (!hasBalance && !vendor) return null;
  return (
    <AccountQuotaStatus
      machineId={machineId}
      hasBalance={hasBalance}
      vendor={vendor}
      modelId={currentModelId}
    />
  );
});
