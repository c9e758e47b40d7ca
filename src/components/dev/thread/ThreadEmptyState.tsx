/** Shown in a conversation without messages, with its agent and its purpose. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { NewSessionStarter } from '@/components/conversation/NewSessionStarter';
import type { NewSessionSuggestion } from '@/components/conversation/newSessionSuggestions';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function ThreadEmptyState({
  name,
  description,
  avatarId,
  suggestions = [],
  onSelectSuggestion,
}: {
  name: string;
  description: string;
  avatarId: string;
  suggestions?: readonly NewSessionSuggestion[];
  onSelectSuggestion?: (suggestion: NewSessionSuggestion) => void;
}) {
  const purpose = description.trim();
  return (
    <View style={styles.screen}>
      <View style={styles.identity}>
        <Avatar id={avatarId} size={72} />
        <Text accessibilityRole="header" numberOfLines={2} style={styles.name}>
          {name}
        </Text>
        <Text style={[styles.purpose, purpose ? ui.type.bodySmall : ui.type.body]}>
          {purpose || t('thread.welcomeHint')}
        </Text>
      </View>
      {suggestions.length > 0 && onSelectSuggestion && (
        <NewSessionStarter
          showHeader={false}
          suggestions={suggestions}
          onSelect={onSelectSuggestion}
          style={styles.starter}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  screen: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: ui.space[4] },
  identity: { maxWidth: 560, alignItems: 'center', gap: ui.space[3] },
  name: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  purpose: { textAlign: 'center', color: theme.colors.textSecondary },
  starter: { marginTop: ui.space[8] },
}));
