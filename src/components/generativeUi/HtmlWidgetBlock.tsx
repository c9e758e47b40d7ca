/** A small interactive page in an agent's reply. */
import { memo, type ReactNode, use, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { sha256Hex } from '@/encryption/sha256';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { InlineUiActions } from './inlineUiActions';
import { UnfinishedPage } from './pieces/BlockNotice';
import { SandboxedHtmlFrame } from './sandbox/SandboxedHtmlFrame';
import { htmlTitle } from './sandbox/sandboxDocument';
import { type SubmitSource, widgetIdFor } from './sandbox/submitEnvelope';
import { TapToRun } from './sandbox/TapToRun';
import { TextIsFinal } from './textIsFinal';

type HtmlWidgetBlockProps = {
  source: string;
  /** True while the closing fence hasn't arrived. */
  incomplete?: boolean;
  actions: InlineUiActions;
  /** The widget's index among those of its message. */
  index?: number;
  /** Whether the widget starts without a tap. */
  autoRun?: boolean;
};

export const HtmlWidgetBlock = memo(function HtmlWidgetBlock({
  source,
  incomplete = false,
  actions,
  index = 0,
  autoRun = true,
}: HtmlWidgetBlockProps) {
  const [isRunning, setRunning] = useState(autoRun);
  const [run, setRun] = useState(0);
  const [scriptError, setScriptError] = useState('');
  const { textSecondary } = useUnistyles().theme.colors;
  const isWritten = use(TextIsFinal) && !incomplete;
  const title = htmlTitle(source) || t('inlineUi.widgetLabel');

  const rerun = () => {
    setScriptError('');
    setRun(run + 1);
  };

  const content = (): ReactNode => {
    if (incomplete) return <UnfinishedPage source={source} />;
    if (!isRunning) {
      return <TapToRun onPress={() => setRunning(true)} />;
    }
    const { onSend } = actions;
    return (
      <>
        <SandboxedHtmlFrame
          key={run}
          mode="inline"
          source={source}
          title={title}
          submitSource={submitSource(source, index, actions)}
          deliver={onSend && (async (text) => onSend(text))}
          onScriptError={setScriptError}
          testID="html-widget-page"
        />
        {scriptError !== '' && (
          <FailureText color="textDestructive" style={styles.scriptError}>
            {t('inlineUi.scriptError', { message: scriptError })}
          </FailureText>
        )}
      </>
    );
  };

  return (
    <View style={styles.card} testID="html-widget">
      <View style={styles.header}>
        <Icon name="sparkles-outline" size={14} color={textSecondary} />
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        {isRunning && isWritten && (
          <IconButton
            icon="refresh"
            label={t('inlineUi.rerun')}
            size={14}
            color={textSecondary}
            hitSlop={8}
            onPress={rerun}
            style={styles.rerun}
          />
        )}
      </View>
      {content()}
    </View>
  );
});

function submitSource(
  source: string,
  index: number,
  { messageId, sessionId }: InlineUiActions,
): SubmitSource {
  const widgetId = widgetIdFor(source, index, sha256Hex);
  return { kind: 'widget', widgetId, ...(messageId && { messageId }), ...(sessionId && { sessionId }) };
}

const styles = StyleSheet.create((theme) => ({
  card: {
    alignSelf: 'stretch',
    minWidth: 0,
    marginVertical: ui.space[2],
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panel,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  title: {
    ...ui.type.caption,
    ...semiBoldText(),
    flex: 1,
    minWidth: 0,
    color: theme.colors.textSecondary,
  },
  rerun: { marginRight: -ui.space[2] },
  scriptError: { ...ui.type.caption, paddingHorizontal: ui.space[3], paddingBottom: ui.space[3] },
}));
