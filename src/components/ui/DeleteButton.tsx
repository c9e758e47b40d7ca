/**
 * A button that begins to delete or remove something. What really does it is the filled red button of the
 * question that follows.
 */
import { useUnistyles } from 'react-native-unistyles';
import { t } from '@/text';
import { Button, type ButtonProps } from './Button';
import { Icon } from './icons/Icon';

export function DeleteButton({
  label = t('common.delete'),
  iconOnly = false,
  isQuestion = false,
  of,
  ...rest
}: Omit<ButtonProps, 'variant' | 'leading' | 'label' | 'accessibilityLabel'> & {
  label?: string;
  /** For a button that asks in place after the first press: it is then the one that really deletes. */
  isQuestion?: boolean;
  /** Name of what is deleted. Screen readers read it, so that the buttons of a list differ. */
  of?: string;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <Button
      size="compact"
      {...rest}
      variant={isQuestion ? 'destructive' : 'secondary'}
      iconOnly={iconOnly}
      label={iconOnly ? undefined : label}
      accessibilityLabel={of ? t('common.labelled', { label, value: of }) : label}
      leading={
        isQuestion ? undefined : <Icon name="trash-outline" size={16} color={colors.warningCritical} />
      }
    />
  );
}
