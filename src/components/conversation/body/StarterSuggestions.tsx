/** The suggested tasks of an empty conversation. */
import { ScrollView } from 'react-native';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import type { Session } from '@/sync/store/types';
import { ui } from '@/theme/sizeTokens';
import { useStarterSuggestions } from '../composer/useStarterSuggestions';
import { NewSessionStarter } from '../NewSessionStarter';

export function StarterSuggestions({ session }: { session: Session }) {
  const { suggestions, choose } = useStarterSuggestions(session);
  const { gutter } = useContentWidth();
  return (
    <ScrollView
      // Without this, a first tap would only close the keyboard.
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{
        paddingTop: ui.space[4],
        paddingBottom: ui.space[6],
        paddingHorizontal: gutter,
      }}
    >
      <NewSessionStarter showHeader={false} suggestions={suggestions} onSelect={choose} />
    </ScrollView>
  );
}
