import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';

const TOUCH_SLOP = 8;
/** Drawn on the success colour, in every theme. */
const MARK_COLOR = '#FFFFFF';

/** A round check box that completes a todo or opens it again. */
export function TodoCheckButton({
  title,
  done,
  size,
  borderWidth,
  onToggle,
}: {
  title: string;
  done: boolean;
  size: number;
  borderWidth: number;
  onToggle: (() => void) | undefined;
}) {
  return (
    <PlainPressable
      role="checkbox"
      aria-checked={done}
      accessibilityLabel={title}
      hitSlop={TOUCH_SLOP}
      onPress={onToggle}
      style={styles.area}
      testID="todo-check"
    >
      <View
        style={[styles.circle, { width: size, height: size, borderWidth }, done && styles.done]}
        aria-hidden
      >
        {done && <Icon name="checkmark" size={Math.round(size * 0.6)} color={MARK_COLOR} />}
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  area: { borderRadius: 999, ...hitArea(TOUCH_SLOP) },
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 999,
    borderColor: theme.colors.textSecondary,
  },
  done: { borderColor: theme.colors.success, backgroundColor: theme.colors.success },
}));
