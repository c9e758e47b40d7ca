/** What the rows of mails and of other events share. */

import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { linkTextStyles } from '@/components/ui/linkText';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { useCopyFeedback } from '@/hooks/useCopyFeedback';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { splitLinks } from '@/utils/splitLinks';
import type { ExternalSourceEvent } from './externalSourceDelivery';

/** Longer than on icon buttons, since a changed word takes longer to notice. */
const COPIED_FEEDBACK_MS = 1500;

/**
 * A small icon with a text beside it. Text beyond `lines` is cut off, and since its style may
 * shrink, a long text narrows to the space beside the icon instead of running past the edge of the
 * row.
 */
export function EventNote({
  icon,
  lines = 1,
  children,
}: {
  icon: IconName;
  lines?: number;
  children: string;
}) {
  const { theme } = useUnistyles();
  return (
    <View style={eventStyles.note}>
      <Icon name={icon} size={ui.space[4]} color={theme.colors.textSecondary} />
      <Text numberOfLines={lines} style={eventStyles.secondary}>
        {children}
      </Text>
    </View>
  );
}

/**
 * Plain segments stay bare strings and links become nested `Text` elements inside one outer
 * `Text`, so the whole wraps and can be selected as one paragraph. `suffix` follows the last
 * segment and is not searched for links.
 */
export function LinkedText({ text, suffix, testID }: { text: string; suffix?: string; testID: string }) {
  const segments = splitLinks(text);
  // `filter` keeps the same segment objects. The `indexOf` below relies on that, because it
  // compares by identity and not by address.
  const links = segments.filter(({ url }) => url);
  return (
    <Text selectable style={eventStyles.body} testID={testID}>
      {segments.map((segment) => {
        const { url } = segment;
        if (!url) return segment.text;
        // Only links are counted: in text, link, text, link, the two ids end in `-link-0` and
        // `-link-1`. The id serves as React key too.
        const id = `${testID}-link-${links.indexOf(segment)}`;
        return (
          <Text
            key={id}
            role="link"
            onPress={() => openExternalUrl(url)}
            style={linkTextStyles.link}
            testID={id}
          >
            {url}
          </Text>
        );
      })}
      {suffix}
    </Text>
  );
}

/**
 * The row that renders this holds `showRaw`, and `setShowRaw` is given the new value, not a
 * request to flip it.
 */
type RawToggleProps = {
  event: ExternalSourceEvent;
  showRaw: boolean;
  setShowRaw: (shown: boolean) => void;
  testID: string;
  /** The row's own actions, which come first. */
  children?: ReactNode;
};

/** The foot of a row: its actions and, on request, the event as it was received. */
export function RawToggle({ event, showRaw, setShowRaw, testID, children }: RawToggleProps) {
  // Copies the same string that is shown below: indented JSON for an object or list, otherwise the
  // payload as it came. As a hook, it has to run even while the raw event is hidden.
  const { copied, copy } = useCopyFeedback(event.pretty, COPIED_FEEDBACK_MS);
  return (
    <>
      <View style={eventStyles.actions}>
        {children}
        <TextButton
          label={t(showRaw ? 'externalEvent.hideRaw' : 'externalEvent.showRaw')}
          expanded={showRaw}
          isLink
          onPress={() => setShowRaw(!showRaw)}
          testID={`${testID}-raw`}
        />
        {showRaw && (
          <TextButton
            label={t(copied ? 'common.copied' : 'common.copy')}
            isLink
            onPress={copy}
            testID={`${testID}-copy`}
          />
        )}
      </View>
      {showRaw && (
        <Text selectable style={eventStyles.raw} testID={`${testID}-raw-body`}>
          {event.pretty}
        </Text>
      )}
    </>
  );
}

/**
 * The mono font is spread after the caption style, so where both set a property, the font's value
 * wins. `actions` wraps, so buttons that do not fit move to a further line.
 */
export const eventStyles = StyleSheet.create((theme) => ({
  row: { gap: ui.space[1] },
  note: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  body: { ...ui.type.secondary, color: theme.colors.text },
  secondary: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
  actions: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[4] },
  raw: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
}));
