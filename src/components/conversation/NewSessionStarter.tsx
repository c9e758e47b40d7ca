/** Shows suggested tasks as cards, with which an empty conversation can start. */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { DEFAULT_NEW_SESSION_SUGGESTIONS, type NewSessionSuggestion } from './newSessionSuggestions';

const MAX_WIDTH = 1120;
const CARD_WIDTH = 320;
const CARD_MIN_HEIGHT = 126;
const HEX_COLOR = /^#[\da-f]{6}$/i;

export function NewSessionStarter({
  title = t('newSessionStarter.title'),
  subtitle = t('newSessionStarter.subtitle'),
  suggestions = DEFAULT_NEW_SESSION_SUGGESTIONS,
  showHeader = true,
  style,
  onSelect,
}: {
  title?: string;
  subtitle?: string;
  suggestions?: readonly NewSessionSuggestion[];
  showHeader?: boolean;
  style?: StyleProp<ViewStyle>;
  onSelect: (suggestion: NewSessionSuggestion) => void;
}) {
  const { isCompact } = useContentWidth();
  return (
    <View style={[styles.starter, style]}>
      {showHeader && (
        <View style={styles.header}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          <Text style={styles.subtitle}>{subtitle}</Text>
        </View>
      )}
      <View style={styles.cards}>
        {suggestions.map((suggestion) => (
          <SuggestionCard
            key={suggestion.id}
            suggestion={suggestion}
            width={isCompact ? '100%' : CARD_WIDTH}
            onPress={() => onSelect(suggestion)}
          />
        ))}
      </View>
    </View>
  );
}

function SuggestionCard({
  suggestion: { id, title, description, icon, color },
  width,
  onPress,
}: {
  suggestion: NewSessionSuggestion;
  width: ViewStyle['width'];
  onPress: () => void;
}) {
  return (
    <PlainPressable
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[styles.card, { width }]}
      testID={`starter-${id}`}
    >
      {/* Plugins may use other colour formats, to which no transparency can be appended. */}
      <View style={[styles.tile, HEX_COLOR.test(color) && { backgroundColor: `${color}20` }]}>
        <Icon name={namedIcon(icon, 'sparkles-outline')} size={18} color={color} />
      </View>
      <View style={styles.words}>
        <Text numberOfLines={2} style={styles.cardTitle}>
          {title}
        </Text>
        <Text numberOfLines={3} style={styles.description}>
          {description}
        </Text>
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  starter: { width: '100%', maxWidth: MAX_WIDTH, alignSelf: 'center', alignItems: 'center' },
  header: { alignItems: 'center', gap: ui.space[2], marginBottom: ui.space[8] },
  title: { ...ui.type.hero, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  subtitle: {
    ...ui.type.body,
    maxWidth: ui.content.reading,
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  cards: {
    width: '100%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: ui.space[3],
  },
  card: {
    flexDirection: 'row',
    gap: ui.space[3],
    minHeight: CARD_MIN_HEIGHT,
    padding: ui.space[4],
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panel,
  },
  pressed: { opacity: 0.72, transform: [{ translateY: 1 }] },
  tile: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  words: { flex: 1, minWidth: 0, gap: ui.space[1] },
  cardTitle: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
