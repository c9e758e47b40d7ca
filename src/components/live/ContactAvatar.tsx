import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** The first letter of a contact's name in a circle. */
export function ContactAvatar({
  contact: { name },
  size = 40,
  onDark = false,
}: {
  contact: { name: string };
  size?: number;
  /** For a surface that is dark in every theme. */
  onDark?: boolean;
}) {
  const [letter = ''] = name.trim();
  return (
    <View aria-hidden style={[styles.circle, onDark && styles.circleOnDark, { width: size, height: size }]}>
      <Text
        style={[
          styles.letter,
          onDark && styles.letterOnDark,
          { fontSize: size * 0.42, lineHeight: size * 0.56 },
        ]}
      >
        {letter}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceRipple,
  },
  circleOnDark: { backgroundColor: 'rgba(255, 255, 255, 0.14)' },
  letter: { ...semiBoldText(), color: theme.colors.text },
  letterOnDark: { color: '#FFFFFF' },
}));
