import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { ui } from '@/theme/sizeTokens';
import { getSkillIcon } from './skillIcons';

/** The alpha with which a tile takes on the skill's colour. */
const TINT_ALPHA = '26';

/** A skill's icon on a tile of its colour. */
export function SkillTile({ id }: { id: string }) {
  const { icon, color } = getSkillIcon(id);
  return (
    <View style={[styles.tile, { backgroundColor: `${color}${TINT_ALPHA}` }]}>
      <Icon name={icon} size={20} color={color} />
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    flexShrink: 0,
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
});
