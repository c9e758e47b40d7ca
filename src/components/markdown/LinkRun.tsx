/** A link within a text. */
import type { StyleProp, TextStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { mobileLinkNeedsOwnHandler } from '@/components/navigation/appLinks';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { linkTextStyles } from '@/components/ui/linkText';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { RNText } from '@/components/ui/Text';
import { platformName } from '@/platform/runningApp';
import { t } from '@/text';
import { Typography } from '@/theme/typography';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { isWebLink, unnamedHost } from '@/utils/externalLinks';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { isTauri } from '@/utils/tauri';
import { configuredInteractionRoute, openMarkdownLink } from './openMarkdownLink';

type LinkRunProps = {
  url: string;
  text: string;
  sessionId: string | undefined;
  /** Handles the press in place of the usual handler. */
  onOpen?: (url: string) => void;
  isCode: boolean;
  style: StyleProp<TextStyle>;
};

type Stoppable = { stopPropagation(): void };

const NEW_WINDOW = { target: '_blank', rel: 'noopener noreferrer' };

export function LinkRun({ url, text: words, sessionId, onOpen, isCode, style }: LinkRunProps) {
  const host = unnamedHost(words, url);
  const text = host ? `${words} (${host})` : words;
  // The styles of bold and italic words have the colour of plain text, but only code keeps it in a link.
  const looks = [styles.font, linkTextStyles.link, style, !isCode && styles.color];
  if (onOpen) return <PressableRun text={text} onPress={() => onOpen(url)} style={looks} />;
  if (isTauri()) return <MarkdownLinkSpan url={url} text={text} sessionId={sessionId} style={looks} />;
  const isOwn = mobileLinkNeedsOwnHandler(url, true) || configuredInteractionRoute(url) !== null;
  if (isOwn || platformName() !== 'web') {
    return <PressableRun text={text} onPress={() => openMarkdownLink(url, sessionId)} style={looks} />;
  }
  // A browser would run a `javascript:` URL in this very page, and take a path for one of the app's screens.
  if (!isWebLink(url)) return <RNText style={style}>{text}</RNText>;
  return <Anchor url={url} text={text} style={looks} />;
}

/** A link that the browser follows, with the browser's own menu. */
function Anchor({ url, text, style }: { url: string; text: string; style: StyleProp<TextStyle> }) {
  const link = {
    href: url,
    hrefAttrs: NEW_WINDOW,
    onContextMenu: (event: Stoppable) => event.stopPropagation(),
  };
  return (
    <RNText {...link} style={style}>
      {text}
    </RNText>
  );
}

type MarkdownLinkSpanProps = Pick<LinkRunProps, 'url' | 'text' | 'sessionId' | 'style'>;

/** A link in the desktop host, which has no menu for links of its own. */
export function MarkdownLinkSpan({ url, text, sessionId, style }: MarkdownLinkSpanProps) {
  const open = () => openMarkdownLink(url, sessionId);
  const onContextMenu = useContextMenuTrigger(() => linkMenu(url, text, open));
  return <PressableRun text={text} onPress={open} style={style} {...{ onContextMenu }} />;
}

type PressableRunProps = { text: string; onPress: () => void; style: StyleProp<TextStyle> };

function PressableRun({ text, onPress, style, ...rest }: PressableRunProps) {
  const openBubbleMenu = useCardLongPress();
  const keys = {
    tabIndex: 0 as const,
    onKeyDown: ({ key }: { key: string }) => {
      if (key === 'Enter') onPress();
    },
  };
  return (
    <RNText {...rest} {...keys} role="link" onPress={onPress} onLongPress={openBubbleMenu} style={style}>
      {text}
    </RNText>
  );
}

function linkMenu(url: string, text: string, open: () => void): ContextMenuEntry[] {
  const copy = (copied: string) => () => copyTextToClipboard(copied);
  if (/^mailto:/i.test(url)) {
    const address = url.replace(/^mailto:/i, '').replace(/\?.*$/s, '');
    return [
      { key: 'compose', label: t('contextMenu.composeEmail'), icon: 'mail-outline', onSelect: open },
      {
        key: 'copy-address',
        label: t('contextMenu.copyEmailAddress'),
        icon: 'copy-outline',
        onSelect: copy(address),
      },
    ];
  }
  const external: ContextMenuEntry = {
    key: 'open-external',
    label: t('contextMenu.openInExternalBrowser'),
    icon: 'globe-outline',
    onSelect: () => openExternalUrl(url),
  };
  return [
    { key: 'open', label: t('contextMenu.openInBrowser'), icon: 'open-outline', onSelect: open },
    ...(isWebLink(url) ? [external] : []),
    {
      key: 'copy-address',
      label: t('contextMenu.copyLinkAddress'),
      icon: 'link-outline',
      onSelect: copy(url),
    },
    { key: 'copy-text', label: t('contextMenu.copyLinkText'), icon: 'copy-outline', onSelect: copy(text) },
  ];
}

const styles = StyleSheet.create((theme) => ({
  font: Typography.default(),
  color: { color: theme.colors.ink.textLink },
}));
