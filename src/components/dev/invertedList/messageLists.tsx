/** The same messages in three kinds of list, each of which follows its end in a different way. */
import { LegendList } from '@legendapp/list/react-native';
import type { ReactElement } from 'react';
import { FlatList, View, VirtualizedList } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';

export type TypedMessage = { id: string; text: string };

type MessageListProps = {
  /** Sorted from oldest to newest. */
  messages: readonly TypedMessage[];
  header?: ReactElement;
};

/**
 * Defined outside the components, like renderMessage, so the lists receive the same function on
 * every render and don't see a changed prop.
 */
const keyOf = ({ id }: TypedMessage) => id;
const renderMessage = ({ item }: { item: TypedMessage }) => <MessageBubble text={item.text} />;

/**
 * `as const` keeps the keys as literal types, from which the screen derives the type of its
 * selection. The components take the same props, so they can be exchanged freely. They can be
 * named here before their declarations because function declarations are hoisted.
 */
export const MESSAGE_LISTS = [
  { key: 'virtualized', label: 'VirtualizedList', List: PlainList },
  { key: 'flat', label: 'FlatList', List: InvertedList },
  { key: 'legend', label: 'LegendList', List: EndKeepingList },
] as const;

/**
 * An inverted list draws index 0 at the bottom, so the data is reversed: messages a, b, c become
 * c, b, a, and c ends up lowest. The end of the conversation is then scroll offset 0, where the
 * list already rests. The copy matters because reverse() works in place and would reorder the
 * screen's state. VirtualizedList knows nothing about the shape of its data, hence the two
 * accessors.
 */
function PlainList({ messages, header }: MessageListProps) {
  return (
    <VirtualizedList<TypedMessage>
      inverted
      data={[...messages].reverse()}
      getItem={(newestFirst, index) => newestFirst[index]}
      getItemCount={(newestFirst) => newestFirst.length}
      keyExtractor={keyOf}
      renderItem={renderMessage}
      ListHeaderComponent={header}
      ListEmptyComponent={NoMessages}
    />
  );
}

/**
 * Inverted as in PlainList, so a new message is inserted at index 0. The position setting keeps
 * the visible messages still when that happens, unless the list is within 100 points of offset 0,
 * in which case it scrolls to the new message. Someone reading older messages is therefore not
 * moved.
 */
function InvertedList({ messages, header }: MessageListProps) {
  return (
    <FlatList
      inverted
      data={[...messages].reverse()}
      keyExtractor={keyOf}
      renderItem={renderMessage}
      ListHeaderComponent={header}
      ListEmptyComponent={NoMessages}
      maintainVisibleContentPosition={{ minIndexForVisible: 0, autoscrollToTopThreshold: 100 }}
    />
  );
}

/**
 * Takes the messages in their natural order, without inversion or a copy. The library itself keeps
 * the list at its end when content is added while it is there.
 */
function EndKeepingList({ messages, header }: MessageListProps) {
  return (
    <LegendList
      data={messages}
      keyExtractor={keyOf}
      renderItem={renderMessage}
      ListHeaderComponent={header}
      ListEmptyComponent={NoMessages}
      maintainVisibleContentPosition
      maintainScrollAtEnd
      style={FILLING}
    />
  );
}

// In a browser the library passes this to the DOM, which can't read the style runtime's styles.
const FILLING = { flex: 1, minHeight: 0, width: '100%' } as const;

function MessageBubble({ text }: { text: string }) {
  return (
    <View style={styles.bubble}>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * Passed to the lists as a component, which they render in place of rows when there are no
 * messages.
 */
function NoMessages() {
  return <Text style={styles.empty}>No messages yet. Type something below!</Text>;
}

/**
 * The bubble's `flex-start` keeps it as wide as its text. By default it would stretch across the
 * list.
 */
const styles = StyleSheet.create((theme) => ({
  bubble: {
    alignSelf: 'flex-start',
    marginHorizontal: ui.space[4],
    marginVertical: ui.space[1],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
  text: { color: theme.colors.text },
  empty: { padding: ui.space[8], textAlign: 'center', color: theme.colors.textSecondary },
}));
