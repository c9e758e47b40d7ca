/** A picture that an interface shows from the web. */
import { createContext, use, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Picture, type PictureProps } from '@/components/media/Picture';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { PressGuard } from '@/components/ui/PressGuard';
import { Text } from '@/components/ui/Text';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { RecentMap } from '@/utils/RecentMap';
import { pieceStyles } from './pieceStyles';

/**
 * Whether the interface's data decides if this part of it is shown. Even an address that is written in the interface then
 * tells its host something about the data.
 */
export const ShownByData = createContext(false);

/** The addresses that the user has agreed to load. */
const agreedTo = new RecentMap<string, true>(500);

/**
 * The address that each picture has loaded last, which tells its host nothing new. Those of other pictures would: which
 * of them is loaded again may depend on what the user has typed.
 */
const lastLoaded = new RecentMap<string, string>(500);

type PanelPictureProps = Pick<PictureProps, 'uri' | 'fit' | 'onError'> & {
  /** Identifies the picture, whichever view renders it. */
  place: string;
  label: string;
  /** Whether the interface may hold what the user has typed or what their machine has answered. */
  isPrivate: boolean;
  /** Whether the agent has written the address as it is, so that nothing private is in it. */
  isWritten: boolean;
  /** For a picture without room for words. */
  isSmall?: boolean;
  style: StyleProp<ViewStyle>;
};

/** An address that may tell something about the user waits for a press, and names its host. */
export function PanelPicture({
  place,
  uri,
  label,
  isPrivate,
  isWritten,
  isSmall,
  style,
  ...picture
}: PanelPictureProps) {
  const mayTell = isPrivate && (!isWritten || use(ShownByData));
  const [agreed, setAgreed] = useState('');
  const { textSecondary } = useUnistyles().theme.colors;
  if (mayTell && agreed !== uri && !agreedTo.peek(uri) && lastLoaded.peek(place) !== uri) {
    const name = t('inlineUi.loadImage', { host: parseUrl(uri)?.host ?? uri });
    return (
      <PressGuard request={uri} style={style}>
        <PlainPressable
          accessibilityLabel={name}
          onPress={() => {
            agreedTo.set(uri, true);
            setAgreed(uri);
          }}
          feedback="fill"
          style={styles.waiting}
        >
          <Icon name="image-outline" size={isSmall ? 18 : 24} color={textSecondary} />
          {!isSmall && <Text style={[pieceStyles.caption, styles.name]}>{name}</Text>}
        </PlainPressable>
      </PressGuard>
    );
  }
  return (
    <View accessible role="img" aria-label={label || undefined} style={style}>
      <LoadingPicture place={place} uri={uri} {...picture} />
    </View>
  );
}

function LoadingPicture({ place, ...picture }: Pick<PanelPictureProps, 'place' | 'uri' | 'fit' | 'onError'>) {
  const { uri } = picture;
  useEffect(() => lastLoaded.set(place, uri), [place, uri]);
  return <Picture {...picture} />;
}

const styles = StyleSheet.create({
  waiting: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    padding: ui.space[2],
  },
  name: { textAlign: 'center' },
});
