/** Begins to delete or remove what it stands in. The button that really does it is the filled red one of the question that follows. */
import { useUnistyles } from 'react-native-unistyles';
import { t } from '@/text';
import { Button, type ButtonProps } from './Button';
import { Icon } from './icons/Icon';

export function DeleteButton({
  label = t('common.delete'),
  iconOnly = false,
  ...rest
}: Omit<ButtonProps, 'variant' | 'leading' | 'label' | 'accessibilityLabel'> & { label?: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <Button
      size="compact"
      {...rest}
      variant="secondary"
      iconOnly={iconOnly}
      label={iconOnly ? undefined : label}
      accessibilityLabel={label}
      leading={<Icon name="trash-outline" size={16} color={colors.warningCritical} />}
    />
  );
}
