export type QuotaPopoverProps = {
  machineId?: string | null;
  showNorvoBalance?: boolean;
  showVendorQuota?: boolean;
  preferredVendor?: string | null;
  currentModelId?: string | null;
  modelQuotaSummary?: string | null;
  modelPickerGroup?: string | null;
  onSwitchModel?: () => void;
};

/** STAND-IN: the app reads no quotas yet, and so shows none. */
export function QuotaPopover(_props: QuotaPopoverProps) {
  return null;
}
