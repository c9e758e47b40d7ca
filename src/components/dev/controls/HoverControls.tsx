import { Pressable } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { useHoverReveal } from '@/hooks/useHoverReveal';
import { ui } from '@/theme/sizeTokens';
import { ControlSection } from './ControlSection';

export function HoverControls() {
  const { hovered, alwaysReveal, hoverProps } = useHoverReveal();
  return (
    <ControlSection title="Hover">
      <Pressable {...hoverProps} testID="hover-row" style={[styles.row, hovered && styles.hovered]}>
        <Text>A row that shows more under the pointer</Text>
        {(hovered || alwaysReveal) && <Text testID="hover-more">More</Text>}
      </Pressable>
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surface,
  },
  hovered: { backgroundColor: theme.colors.surfaceHigh },
}));
