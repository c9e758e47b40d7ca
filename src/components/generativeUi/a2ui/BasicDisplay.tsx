/** The components of the basic catalogue that display something. */
import { type ComponentType, useState } from 'react';
import type { ImageStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { isJsonObject } from '@/utils/json';
import { itemText } from '../inline/uiValues';
import { PanelPicture } from '../pieces/PanelPicture';
import { pieceStyles } from '../pieces/pieceStyles';
import { toneColor } from '../toneColors';
import { a2uiIconGlyph } from './a2uiIcons';
import { type A2uiViewProps, placeOf, readNumber, readText, useHoldsPrivateData } from './a2uiRenderContext';

/** This text is the same in every language. */
const VIDEO = '媒体视频';
const AUDIO = '音频播放';

const HEADINGS: ReadonlyMap<unknown, { level: number; type: { fontSize: number; lineHeight: number } }> =
  new Map([
    ['h1', { level: 1, type: ui.type.title }],
    ['h2', { level: 2, type: ui.type.title }],
    ['h3', { level: 3, type: ui.type.heading }],
    ['h4', { level: 4, type: ui.type.body }],
    ['h5', { level: 5, type: ui.type.body }],
  ]);

function A2uiText(props: A2uiViewProps) {
  const { variant } = props.values;
  const { ink } = props.rctx;
  const heading = HEADINGS.get(variant);
  return (
    <Text
      selectable
      {...(heading && { role: 'heading', 'aria-level': heading.level })}
      style={[
        variant === 'caption' ? pieceStyles.caption : styles.body,
        heading && [heading.type, styles.heading],
        ink ? { color: ink } : null,
      ]}
    >
      {readText(props, 'text')}
    </Text>
  );
}

function A2uiIcon(props: A2uiViewProps) {
  const { name, tone } = props.values;
  const { text } = useUnistyles().theme.colors;
  const key = isJsonObject(name) && typeof name.path === 'string' ? name.path : itemText(name);
  return (
    <Icon
      name={a2uiIconGlyph(key)}
      size={readNumber(props, 'size', 18)}
      color={toneColor(tone, props.rctx.ink ?? text)}
    />
  );
}

/** Only addresses whose content nobody can read or change in transit. */
const PICTURE_ADDRESS = /^(?:https:\/\/|data:image\/)/i;
const WEB_ADDRESS = /^https:\/\//i;

function A2uiImage(props: A2uiViewProps) {
  const { comp, rctx } = props;
  const { variant, fit } = props.values;
  const uri = readText(props, 'url', 'src');
  const description = readText(props, 'description');
  const [failed, setFailed] = useState<string | null>(null);
  const isPrivate = useHoldsPrivateData(rctx);
  const isWritten = comp.url === uri || comp.src === uri;
  if (!PICTURE_ADDRESS.test(uri) || uri === failed) return null;
  return (
    <PanelPicture
      place={placeOf(props)}
      uri={uri}
      label={description}
      isPrivate={isPrivate && WEB_ADDRESS.test(uri)}
      isWritten={isWritten}
      isSmall={SMALL_PICTURES.has(variant)}
      fit={fit === 'contain' ? 'contain' : 'cover'}
      onError={() => setFailed(uri)}
      style={[styles.picture, PICTURE_SIZES.get(variant) ?? styles.feature]}
    />
  );
}

const playedElsewhere = (icon: IconName, name: string) =>
  function A2uiMedia(props: A2uiViewProps) {
    const { accent } = useUnistyles().theme.colors;
    const url = readText(props, 'url');
    const { onOpenUrl } = props.rctx.actions;
    return (
      <PlainPressable
        role="link"
        feedback="fill"
        onPress={WEB_ADDRESS.test(url) ? () => onOpenUrl(url) : undefined}
        style={styles.media}
      >
        <Icon name={icon} size={20} color={accent.base} />
        <Text numberOfLines={1} style={pieceStyles.body}>
          {readText(props, 'description') || name}
        </Text>
      </PlainPressable>
    );
  };

export const basicDisplayComponents: readonly (readonly [string, ComponentType<A2uiViewProps>])[] = [
  ['Text', A2uiText],
  ['Icon', A2uiIcon],
  ['Image', A2uiImage],
  ['Video', playedElsewhere('videocam-outline', VIDEO)],
  ['AudioPlayer', playedElsewhere('musical-notes-outline', AUDIO)],
];

const styles = StyleSheet.create((theme) => ({
  body: { ...ui.type.body, flexShrink: 1, color: theme.colors.text },
  heading: { ...semiBoldText(), color: theme.colors.text },
  picture: {
    overflow: 'hidden',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  feature: { width: '100%', height: 180 },
  media: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.chat.panelLow,
  },
}));

/** They have no room for words. */
const SMALL_PICTURES: ReadonlySet<unknown> = new Set<unknown>(['icon', 'avatar']);

const PICTURE_SIZES: ReadonlyMap<unknown, ImageStyle> = new Map<unknown, ImageStyle>([
  ['icon', { width: 32, height: 32, borderRadius: ui.space[2] }],
  ['avatar', { width: 48, height: 48, borderRadius: 24 }],
  ['header', { width: '100%', height: 160 }],
]);
