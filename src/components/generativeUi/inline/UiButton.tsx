import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useCopyFeedback } from '@/components/chat/message/useCopyFeedback';
import { Icon } from '@/components/ui/icons/Icon';
import { SeenPressable } from '@/components/ui/SeenPressable';
import { Text } from '@/components/ui/Text';
import { isJsonObject } from '@/utils/json';
import { pieceStyles } from '../pieces/pieceStyles';
import { type UiNodeProps, useUiFields } from './uiContext';
import { extendScope, safeEvaluate, type UiScope } from './uiExpression';
import type { UiNode } from './uiSpec';
import { asText } from './uiValues';

const WEB_ADDRESS = /^https?:\/\//i;

/** Sends a message, sets values, copies a text or opens a link. */
export function UiButton(props: UiNodeProps) {
  const { node, ctx } = props;
  const { scope, text } = useUiFields(props);
  const { accent, text: textColor } = useUnistyles().theme.colors;
  const { copied, copy } = useCopyFeedback(text('text', 'label'));
  const { onSend, onOpenUrl } = ctx.actions;
  const action = actionOf(node);
  const isSend = action === 'send';
  const isPrimary = node.variant === undefined ? isSend : node.variant === 'primary';
  const isDisabled =
    node.disabled === true ||
    (typeof node.disabled === 'string' && !!safeEvaluate(node.disabled, scope, false)) ||
    (isSend && !onSend);
  const color = isPrimary ? accent.on : textColor;

  const press = () => {
    if (action === 'send') {
      const message = text('message', 'label').trim();
      if (message) onSend?.(message);
    } else if (action === 'set') {
      ctx.panel.set(valuesToSet(node.set, extendScope(ctx.panel.scope(), ctx.names)));
    } else if (action === 'copy') void copy();
    else if (action === 'open_url') {
      const url = text('url');
      if (WEB_ADDRESS.test(url)) onOpenUrl(url);
    }
  };

  return (
    <SeenPressable
      // Another item of a list, or another document, brings another context.
      of={isSend ? ctx : null}
      onPress={press}
      disabled={isDisabled}
      place={node.full ? styles.full : styles.asWideAsLabel}
      style={[
        pieceStyles.button,
        isPrimary && pieceStyles.primaryButton,
        styles.button,
        isDisabled && styles.disabled,
      ]}
    >
      {isSend && <Icon name="arrow-up-circle" size={16} color={color} />}
      <View style={styles.words}>
        <Text style={[pieceStyles.buttonLabel, { color }, copied && styles.hidden]}>{text('label')}</Text>
        {copied && <Text style={[pieceStyles.buttonLabel, styles.copied, { color }]}>✓</Text>}
      </View>
    </SeenPressable>
  );
}

function actionOf({ action, set, url }: UiNode): string {
  if (action !== undefined && action !== null) return asText(action);
  if (set !== undefined) return 'set';
  return url === undefined ? 'send' : 'open_url';
}

/** Computes all new values from those before the press. */
function valuesToSet(set: unknown, scope: UiScope): UiScope {
  return Object.fromEntries(
    Object.entries(isJsonObject(set) ? set : {}).map(([key, value]) => [
      key,
      typeof value === 'string' ? safeEvaluate(value, scope, value) : value,
    ]),
  );
}

const styles = StyleSheet.create({
  full: { alignSelf: 'stretch', flexGrow: 1 },
  asWideAsLabel: { alignSelf: 'flex-start', maxWidth: '100%' },
  button: { flexGrow: 1 },
  disabled: { opacity: 0.4 },
  words: { flexShrink: 1, minWidth: 0 },
  // The hidden label keeps the button's width.
  hidden: { opacity: 0 },
  copied: { position: 'absolute', left: 0, right: 0 },
});
