/** The last step of sharing, with a draft that is never sent. `?case=long` shows one that needs scrolling. */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ShareConfirm } from '@/components/share/ShareConfirm';
import { SHARE_TEXTS } from '@/components/share/shareTexts';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { shareConfirmDraft } from './fixtures/shareFixtures';

/**
 * Renders the confirmation step with a fixture draft, neither busy nor frozen and without an
 * error. The prompt is the one live value: changes go through `setPrompt` and come back as a prop.
 * Sending and closing call `ignore`, so they have no effect on the page.
 */
const ignore = () => {};

export function ShareConfirmFixture() {
  // Without the parameter, `case` is undefined and is passed on like that. The draft is requested
  // again on each render, so also after each change of the prompt.
  const params = useLocalSearchParams<{ case?: string }>();
  // `top` is used twice, as padding of the page and as a prop of `ShareConfirm`; `bottom` goes to
  // the component alone.
  const { top, bottom } = useSafeAreaInsets();
  const [prompt, setPrompt] = useState('');
  return (
    <View style={[styles.page, { paddingTop: top + ui.space[2] }]} testID="share-confirm-dev">
      <Text style={styles.heading}>{SHARE_TEXTS.sendTo}</Text>
      <ShareConfirm
        draft={shareConfirmDraft(params.case)}
        wobbaName="Wobba"
        wobbaColor={null}
        prompt={prompt}
        onPrompt={setPrompt}
        error=""
        busy={false}
        frozen={false}
        onSend={ignore}
        onClose={ignore}
        top={top}
        bottom={bottom}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, paddingHorizontal: ui.space[4], backgroundColor: theme.colors.surface },
  heading: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
}));
