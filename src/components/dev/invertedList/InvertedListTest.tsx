/** A list of messages that stays at its end while the soft keyboard opens and closes. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { KeyboardRoom, type PaddingMethod } from './KeyboardRoom';
import { MESSAGE_LISTS, type TypedMessage } from './messageLists';

/**
 * The keys go to KeyboardRoom unchanged. Its browser version ignores the method, so there these
 * tabs change the selection but not the layout.
 */
const PADDING_METHODS: readonly { key: PaddingMethod; label: string }[] = [
  { key: 'animated', label: 'Animated' },
  { key: 'non-animated', label: 'Non-Animated' },
  { key: 'header-footer', label: 'Header/Footer' },
];

/**
 * The messages live here, above the lists, so they survive a change of list or padding method.
 * KeyboardRoom receives a function instead of an element because it decides whether the list gets
 * a header. Only the entry with the selected key is rendered, so choosing another list unmounts
 * the current one and the new one starts with a fresh scroll position.
 */
export function InvertedListTest() {
  const { bottom } = useSafeAreaInsets();
  // The type is derived from the table, so an added list is accepted here without another edit.
  const [listKey, setListKey] = useState<(typeof MESSAGE_LISTS)[number]['key']>('virtualized');
  const [method, setMethod] = useState<PaddingMethod>('non-animated');
  const [messages, setMessages] = useState<readonly TypedMessage[]>([]);
  const [draft, setDraft] = useState('');

  // Shared by the button and the keyboard's send key. With the submit behaviour "submit", the
  // field keeps its focus, so the keyboard stays open for the next message.
  const send = () => {
    // Trimming serves the test alone: a draft of spaces is not sent and stays in the field, while
    // a sent message keeps its surrounding spaces.
    if (!draft.trim()) return;
    // Appended at the end, because the lists expect the oldest message first. A new array is
    // needed for React to notice the change.
    setMessages([...messages, { id: String(Date.now()), text: draft }]);
    setDraft('');
  };

  return (
    <View style={styles.page} testID="inverted-list">
      <KeyboardRoom
        method={method}
        list={(header) =>
          MESSAGE_LISTS.map(
            ({ key, List }) => key === listKey && <List key={key} messages={messages} header={header} />,
          )
        }
      >
        <View style={styles.choices}>
          <Text style={styles.label}>List Implementation:</Text>
          <SegmentedTabs items={MESSAGE_LISTS} active={listKey} onChange={setListKey} />
          <Text style={styles.label}>Padding Method:</Text>
          <ScrollView horizontal showsHorizontalScrollIndicator={false}>
            <SegmentedTabs items={PADDING_METHODS} active={method} onChange={setMethod} wholeLabels />
          </ScrollView>
        </View>
        <View style={[styles.input, { paddingBottom: bottom + 4 }]}>
          <TextField
            value={draft}
            onChangeText={setDraft}
            onSubmitEditing={send}
            submitBehavior="submit"
            returnKeyType="send"
            placeholder="Type a message..."
            containerStyle={styles.field}
            testID="inverted-list-input"
          />
          <Button label="Send" onPress={send} testID="inverted-list-send" />
        </View>
      </KeyboardRoom>
    </View>
  );
}

/**
 * The native KeyboardRoom shifts its content upwards, and the page's hidden overflow clips
 * whatever would be drawn above the page.
 */
const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, overflow: 'hidden', backgroundColor: theme.colors.surface },
  choices: {
    gap: ui.space[2],
    padding: ui.space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  label: { ...ui.type.label, color: theme.colors.textSecondary },
  input: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], paddingHorizontal: ui.space[4] },
  field: { flex: 1 },
}));
