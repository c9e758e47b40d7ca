/** A row that expands to show data as JSON, which can be copied. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import { lightTheme } from '@/theme/lightTheme';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { errorText } from '@/utils/errorText';
import { devColors } from '../devColors';

/**
 * The JSON text is produced only while the row is open, so a screen full of large, closed rows
 * stays cheap to render. The copy button doesn't depend on that text: it serialises the data again
 * when pressed, and so works on a closed row too.
 */
export function JsonViewer({
  title,
  data,
  defaultExpanded = false,
}: {
  title: string;
  data: unknown;
  defaultExpanded?: boolean;
}) {
  // The prop is just the initial state. Changing it later neither opens nor closes a row that is
  // already mounted.
  const [isOpen, setOpen] = useState(defaultExpanded);
  // This return has to stay below useState, because hooks must run on every render and the data
  // may appear later. The test is for any falsy value, so 0, false and an empty string also count
  // as not available, while an empty object or array gets a normal row.
  if (!data) return <Item title={title} detail="Not available" />;
  const { json, fault } = isOpen ? writeJson(data) : {};
  return (
    <View>
      <View style={styles.header}>
        <PlainPressable
          aria-expanded={isOpen}
          feedback="fill"
          onPress={() => setOpen(!isOpen)}
          style={styles.toggle}
        >
          <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={20} color={devColors.grey} />
          <Text style={styles.title}>{title}</Text>
        </PlainPressable>
        <IconButton
          icon="copy-outline"
          label={`Copy ${title}`}
          color={devColors.blue}
          hitSlop={10}
          onPress={() => void copyJson(data)}
        />
      </View>
      {isOpen && (
        <ScrollView
          horizontal
          nestedScrollEnabled
          style={styles.panel}
          contentContainerStyle={styles.content}
        >
          <Text selectable style={styles.json}>
            {json ?? fault}
          </Text>
        </ScrollView>
      )}
    </View>
  );
}

/**
 * The promise handles both outcomes by an alert, which is why the button can discard it with
 * `void`.
 */
async function copyJson(data: unknown): Promise<void> {
  const { json } = writeJson(data);
  // `json` is undefined after a fault, but also for a value without a JSON form, such as a
  // function. Both skip the clipboard and end in the error alert.
  if (json !== undefined && (await copyTextToClipboard(json)) === 'copied') {
    Modal.alert('Copied', 'JSON data copied to clipboard');
  } else Modal.alert('Error', 'Failed to copy to clipboard');
}

/** Returns a fault for an object with a circular reference or unreadable fields. */
function writeJson(data: unknown): { json?: string; fault?: string } {
  // The indent of 2 puts each field on its own line, so the panel scrolls sideways only for long
  // values.
  try {
    return { json: JSON.stringify(data, null, 2) };
  } catch (error) {
    // The fault is returned rather than thrown because writeJson runs during rendering, where an
    // exception would take down the whole screen instead of this one row.
    return { fault: `This can't be shown as JSON: ${errorText(error)}` };
  }
}

const styles = StyleSheet.create((theme) => ({
  header: { flexDirection: 'row', alignItems: 'center', paddingRight: ui.space[3] },
  toggle: {
    flex: 1,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.card,
  },
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  // Black on light grey in every theme.
  panel: {
    marginHorizontal: ui.space[4],
    marginBottom: ui.space[4],
    borderRadius: ui.radius.control,
    backgroundColor: lightTheme.colors.surfaceHighest,
  },
  content: { padding: ui.space[3] },
  json: { ...ui.type.caption, ...Typography.mono(), color: lightTheme.colors.text },
}));
