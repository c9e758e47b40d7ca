/** The head of what an agent asks for: a glyph for its kind, and beside it the words. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '../ActivityIndicator';
import { Icon, type IconName } from '../icons/Icon';
import { dockStyles } from './dockStyles';

type RequestHeadingProps = { icon: IconName; busy?: boolean; children: ReactNode };

export function RequestHeading({ icon, busy = false, children }: RequestHeadingProps) {
  const { theme } = useUnistyles();
  return (
    <View style={dockStyles.titleRow}>
      <View style={dockStyles.icon}>
        <Icon name={icon} size={18} color={theme.colors.text} />
      </View>
      <View style={dockStyles.words}>{children}</View>
      {busy && <ActivityIndicator size="small" />}
    </View>
  );
}
