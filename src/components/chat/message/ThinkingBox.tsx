/** The agent's thinking, of which only the last words show until it is expanded. */

import { useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { getFoldChoice, rememberFoldChoice, subscribeFoldChoices, thinkingFoldKey } from '../fold/foldMemory';
import { messageDefaultOpen } from '../fold/foldRules';
import { PREVIEW_TAIL_CHARS, tailLine } from '../live/streamLines';
import { useArticle } from '../speaker';
import { ReplyMarkdown } from './ReplyMarkdown';

export function ThinkingBox({ message, sessionId }: { message: AgentTextMessage; sessionId: string }) {
  const foldKey = thinkingFoldKey(message.id);
  const readChoice = () => getFoldChoice(foldKey);
  const isFolded = useSyncExternalStore(subscribeFoldChoices, readChoice, readChoice);
  const open = isFolded === undefined ? messageDefaultOpen(message) : !isFolded;
  return (
    <View {...useArticle('agent', message.createdAt)} style={styles.place}>
      <View style={styles.box} testID="thinking-box">
        <PlainPressable
          accessibilityLabel={t('i18nSession.thinking')}
          aria-expanded={open}
          hitSlop={ui.space[2]}
          onPress={() => rememberFoldChoice(foldKey, open)}
          style={[styles.header, open && styles.ruled]}
        >
          <Text style={styles.label}>{`${t('sessionInfo.thinking')}...`}</Text>
          {!open && !!message.text && (
            <Text numberOfLines={1} style={styles.preview}>
              {tailLine(message.text, PREVIEW_TAIL_CHARS)}
            </Text>
          )}
          <Text style={styles.label}>{open ? 'v' : '>'}</Text>
        </PlainPressable>
        {open && (
          <View style={styles.body}>
            <ReplyMarkdown markdown={message.text} sessionId={sessionId} />
          </View>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  place: { alignItems: 'flex-start', marginHorizontal: ui.space[4], marginBottom: ui.space[3] },
  box: {
    maxWidth: '100%',
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    // The box doesn't clip it, since that would cut off the area for a finger.
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panel,
  },
  ruled: {
    borderBottomLeftRadius: 0,
    borderBottomRightRadius: 0,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  label: { ...ui.type.caption, ...Typography.mono(), flexShrink: 0, color: theme.colors.textSecondary },
  preview: {
    ...ui.type.caption,
    ...Typography.default('italic'),
    flexShrink: 1,
    color: theme.colors.textSecondary,
  },
  body: { paddingHorizontal: ui.space[3], paddingVertical: ui.space[1], opacity: 0.78 },
}));
