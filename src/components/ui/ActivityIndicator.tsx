import type { ComponentProps } from 'react';
import { ActivityIndicator as PlatformSpinner } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { t } from '@/text';

export type ActivityIndicatorProps = ComponentProps<typeof PlatformSpinner>;

export function ActivityIndicator({ color, ...rest }: ActivityIndicatorProps) {
  const { theme } = useUnistyles();
  return (
    <PlatformSpinner aria-label={t('common.loading')} {...rest} color={color ?? theme.colors.textSecondary} />
  );
}
