import { useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Icon, type IconName } from '../icons/Icon';

/** The icon at the start of a row in a grouped list, by default in the secondary colour. */
export function RowIcon({ name, color }: { name: IconName; color?: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return <Icon name={name} size={ui.space[6]} color={color ?? textSecondary} />;
}
