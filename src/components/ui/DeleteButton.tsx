/** Begins to delete or remove what it stands in. The button that really does it is the filled red one of the question that follows. */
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
  /** Where the button asks by itself, after a first press: the next one really deletes. */
  isQuestion?: boolean;
  /** The thing's name, by which screen readers tell the buttons of a list apart. */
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
