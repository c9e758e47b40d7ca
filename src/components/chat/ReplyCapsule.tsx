/** Shows in one line which earlier text a message refers to: above the composer, and in the message once it is sent. */

import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { TypedReplyMeaning } from '@/components/decisions/answeringView';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { hitArea, touchGap } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/**
 * One number serves both as the hitSlop of the close button and as the argument of hitArea in its
 * style. Change it here, so that the two stay equal.
 */
const CLOSE_SLOP = 6;

export function ReplyCapsule({ excerpt, onCancel }: { excerpt: string; onCancel: () => void }) {
  // The lead stays apart from the summary because only the summary is drawn in the quoted style.
  // The accessibility label joins both into one string: for "Fix it\nnow" it is the lead followed
  // by "Fix it".
  const lead = `${t('i18nSession.reply')} · `;
  const summary = capsuleSummary(excerpt);
  return (
    <Capsule icon="arrow-undo-outline" label={lead + summary} onCancel={onCancel} testID="reply-capsule">
      {lead}
      <Text style={styles.quoted}>{summary}</Text>
    </Capsule>
  );
}

type AnsweringCapsuleProps = {
  question: string;
  /**
   * When this is left out, answeringLabel takes it as 'answers' and no warning is shown.
   */
  meaning?: TypedReplyMeaning;
  /**
   * An empty string counts as no failure, since it is falsy.
   */
  failure?: string;
  onCancel: () => void;
};

/**
 * The warning and the failure depend on separate props, so both can stand below the capsule at
 * once, the warning first.
 */
export function AnsweringCapsule({ question, meaning, failure, onCancel }: AnsweringCapsuleProps) {
  const label = answeringLabel(question, meaning);
  return (
    <>
      <Capsule icon="create-outline" label={label} onCancel={onCancel} testID="answering-capsule">
        {label}
      </Capsule>
      {meaning === 'declinesSecret' && (
        <FailureText style={styles.warning} testID="answering-warning">
          {t('i18nWobba.declineSecretWarning')}
        </FailureText>
      )}
      {failure && (
        <FailureText style={styles.warning} testID="answering-failure">
          {failure}
        </FailureText>
      )}
    </>
  );
}

/** Also names the field in which the user answers. */
export function answeringLabel(question: string, meaning: TypedReplyMeaning = 'answers'): string {
  // Every meaning except 'answers' gets the declining words, so 'declinesSecret' does too. A
  // meaning added to the type later would also be worded as declining until it has a case here.
  const text = meaning === 'answers' ? 'i18nWobba.inlineChoiceAnswering' : 'i18nWobba.decliningRequest';
  return t(text, { question: capsuleSummary(question) });
}

export function ReplyQuoteStrip({ excerpt, onPress }: { excerpt: string; onPress?: () => void }) {
  // The hook runs before the early return below, because React needs the same hooks in the same
  // order on each render, also when onPress comes or goes.
  const onLongPress = useCardLongPress();
  const quote = (
    <>
      <View style={styles.quoteBar} />
      <Text numberOfLines={1} style={styles.words}>
        {capsuleSummary(excerpt)}
      </Text>
    </>
  );
  // Without onPress the strip is a plain view, so it has no long press either.
  if (!onPress) return <View style={styles.strip}>{quote}</View>;
  return (
    <PlainPressable
      onPress={onPress}
      onLongPress={onLongPress}
      testID="reply-quote"
      feedback="fill"
      style={styles.strip}
    >
      {quote}
    </PlainPressable>
  );
}

type CapsuleProps = {
  icon: IconName;
  /**
   * Read out for the whole group. It is a separate string because the children may hold nested
   * elements, as they do for a reply.
   */
  label: string;
  children: ReactNode;
  onCancel: () => void;
  testID: string;
};

/**
 * The bar is a row, so the pill is as wide as its content until it meets the edge. Then the pill
 * and its one line of text shrink, while the icon and the close button keep their size.
 */
function Capsule({ icon, label, children, onCancel, testID }: CapsuleProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={styles.bar}>
      <View role="group" accessibilityLabel={label} testID={testID} style={styles.pill}>
        <Icon name={icon} size={14} color={textSecondary} />
        <Text numberOfLines={1} style={styles.words}>
          {children}
        </Text>
        <PlainPressable
          accessibilityLabel={t('common.cancel')}
          hitSlop={CLOSE_SLOP}
          onPress={onCancel}
          feedback="fill"
          style={styles.close}
        >
          <Icon name="close" size={13} color={textSecondary} />
        </PlainPressable>
      </View>
    </View>
  );
}

/** The first line of the text. */
export function capsuleSummary(text: string): string {
  // The limit of 1 keeps just the piece before the first line break, and trim also removes the
  // "\r" of a Windows line end: "Ship it \r\nsoon" gives "Ship it". The default value only
  // satisfies the type, since splitting an empty string still yields one piece.
  const [firstLine = ''] = text.split('\n', 1);
  return firstLine.trim();
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    paddingHorizontal: ui.space[2],
    paddingTop: ui.space[2],
    paddingBottom: touchGap(ui.control.compact, 0) / 2,
  },
  pill: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: ui.control.compact,
    paddingLeft: ui.space[3],
    paddingRight: 6,
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  warning: { paddingHorizontal: ui.space[4], paddingTop: ui.space[2] },
  words: { ...ui.type.label, flexShrink: 1, color: theme.colors.textSecondary },
  quoted: { ...semiBoldText(), color: theme.colors.text },
  close: { ...hitArea(CLOSE_SLOP), padding: ui.space[1], borderRadius: ui.radius.pill },
  strip: {
    flexDirection: 'row',
    gap: ui.space[2],
    marginVertical: ui.space[1],
    paddingHorizontal: ui.space[2],
    paddingVertical: 6,
    borderRadius: ui.space[2],
    backgroundColor: theme.colors.chat.panelLow,
  },
  quoteBar: { width: 2, borderRadius: 1, backgroundColor: theme.colors.textSecondary },
}));
