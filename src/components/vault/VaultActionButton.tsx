import { useUnistyles } from 'react-native-unistyles';
import { Button, type ButtonProps } from '@/components/ui/Button';
import { Icon, type IconName } from '@/components/ui/icons/Icon';

const ICON_SIZE = 14;

export function VaultActionButton({
  icon,
  tone = 'neutral',
  ...rest
}: Omit<ButtonProps, 'variant' | 'size' | 'leading'> & {
  icon: IconName;
  tone?: 'accent' | 'neutral' | 'danger';
}) {
  const { accent, text, warningCritical, ink } = useUnistyles().theme.colors;
  const color = { accent: accent.on, neutral: text, danger: warningCritical }[tone];
  return (
    <Button
      {...rest}
      variant={tone === 'accent' ? 'primary' : 'secondary'}
      size="compact"
      leading={<Icon name={icon} size={ICON_SIZE} color={color} />}
      textStyle={tone === 'danger' && { color: ink.warningCritical }}
    />
  );
}
