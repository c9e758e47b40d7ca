import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PRESSED_ONCE } from '@/components/ui/layer/doubleClicks';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useCopyFeedback } from '@/hooks/useCopyFeedback';
import { isJsonObject } from '@/utils/json';
import { revealHidden } from '@/utils/revealHidden';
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
  const { onSend, onOpenUrl } = ctx.actions;
  const action = actionOf(node);
  const isSend = action === 'send';
  const label = revealHidden(text('label'));
  const { copied, copy } = useCopyFeedback(action === 'copy' ? revealHidden(text('text', 'label')) : '');
  const isPrimary = node.variant === undefined ? isSend : node.variant === 'primary';
  const isDisabled =
    node.disabled === true ||
    (typeof node.disabled === 'string' && !!safeEvaluate(node.disabled, scope, false)) ||
    (isSend && !onSend);
  const color = isPrimary ? accent.on : textColor;

  const press = () => {
    if (action === 'send') {
      const message = revealHidden(text('message', 'label')).trim();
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
    <PlainPressable
      {...(action !== 'set' && PRESSED_ONCE)}
      onPress={press}
      disabled={isDisabled}
      pressedStyle={styles.pressed}
      style={[
        pieceStyles.button,
        isPrimary && pieceStyles.primaryButton,
        node.full ? styles.full : styles.asWideAsLabel,
        isDisabled && styles.disabled,
      ]}
    >
      {isSend && <Icon name="arrow-up-circle" size={16} color={color} />}
      <View style={styles.label}>
        <Text style={[pieceStyles.buttonLabel, { color }, copied && styles.hidden]}>{label}</Text>
        {copied && <Text style={[pieceStyles.buttonLabel, styles.copied, { color }]}>✓</Text>}
      </View>
    </PlainPressable>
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
  asWideAsLabel: { alignSelf: 'flex-start' },
  label: { flexShrink: 1, minWidth: 0 },
  disabled: { opacity: 0.4 },
  pressed: { opacity: 0.7 },
  // The hidden label keeps the button's width.
  hidden: { opacity: 0 },
  copied: { position: 'absolute', left: 0, right: 0 },
});
