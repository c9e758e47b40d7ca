import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '../icons/Icon';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { popoverListStyles } from './popoverListStyles';

/** One action in a menu that opens in a popover. */
export function MenuRow({
  icon,
  label,
  hint,
  onPress,
  testID,
}: {
  icon: IconName;
  label: string;
  hint?: string;
  onPress: () => void;
  testID?: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable feedback="fill" onPress={onPress} style={popoverListStyles.row} testID={testID}>
      <Icon name={icon} size={16} color={textSecondary} />
      <View style={popoverListStyles.words}>
        <Text style={popoverListStyles.name}>{label}</Text>
        {!!hint && <Text style={popoverListStyles.hint}>{hint}</Text>}
      </View>
    </PlainPressable>
  );
}
