import { useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PillBadge } from '@/components/ui/PillBadge';

/** A short label on a model or its source. Labels for capabilities also have an icon. */
export function Badge({ icon, label }: { icon?: IconName; label: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return <PillBadge label={label} leading={icon && <Icon name={icon} size={12} color={textSecondary} />} />;
}
