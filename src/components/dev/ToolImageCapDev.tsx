/**
 * A conversation with twelve large screenshots in one row, of which only those near the visible ones may be
 * mounted. `?base=` loads the pictures "shot-1.png" to "shot-12.png" from that address, and `&encode=1` also
 * measures a thumbnail.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { Image, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChatList } from '@/components/chat/list/ChatList';
import { encodeChatThumb } from '@/components/media/chatThumb';
import { isClosedToLinks } from '@/components/navigation/appLinks';
import { Text } from '@/components/ui/Text';
import { encodeBase64 } from '@/encryption/base64';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { publicFetch } from '@/net/publicFetch';
import { useSession } from '@/sync/store/sessionHooks';
import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { svgShot } from './fixtures/screenshots';
import { seedFixtureConversation } from './fixtures/seededConversation';
import { imageCapMessages } from './fixtures/toolImageConversations';

const SESSION_ID = 'dev-tool-image-cap';
const NUMBERS = Array.from({ length: 12 }, (_, index) => index + 1);

type Screenshots = { images: readonly DisplayImage[]; status: string };

export function ToolImageCapDev() {
  const params = useLocalSearchParams<{ base?: string; encode?: string }>();
  // Any website can link here.
  const { base = '', encode } = isClosedToLinks('/dev') ? {} : params;
  const { data, error } = useKeyedLoad(
    [base, encode],
    ([from], { signal }) => (from ? fetchScreenshots(from, encode === '1', signal) : drawScreenshots()),
    { deadlineMs: null },
  );
  const images = data?.images;
  const session = useSession(SESSION_ID);

  useEffect(() => {
    if (!images) return;
    return seedFixtureConversation(
      {
        id: SESSION_ID,
        metadata: {
          flavor: 'norvo',
          path: '/tmp/dev',
          homeDir: '/tmp',
          name: 'tool image cap',
          displayMode: 'compact',
        },
      },
      imageCapMessages(images, Date.now()),
    );
  }, [images]);

  return (
    <View style={styles.page} testID="tool-image-cap-dev">
      <Text style={styles.status} testID="tool-image-cap-status">
        {error ? `error ${error.message}` : (data?.status ?? 'loading')}
      </Text>
      {session && <ChatList session={session} />}
    </View>
  );
}

async function drawScreenshots(): Promise<Screenshots> {
  const images = NUMBERS.map((number) => ({ media_type: 'image/svg+xml', data: svgShot(number) }));
  return { images, status: 'seeded svg' };
}

async function fetchScreenshots(
  base: string,
  measuresThumb: boolean,
  signal: AbortSignal,
): Promise<Screenshots> {
  const pictures = await Promise.all(
    NUMBERS.map(async (number) => {
      const response = await publicFetch(`${base}shot-${number}.png`, { signal });
      return encodeBase64(new Uint8Array(await response.arrayBuffer()));
    }),
  );
  const [first = ''] = pictures;
  return {
    images: pictures.map((data) => ({ media_type: 'image/png', data })),
    status: measuresThumb
      ? await describeThumb(first)
      : `seeded ${NUMBERS.length} x ~${Math.round(first.length / 1024)}K b64`,
  };
}

async function describeThumb(base64: string): Promise<string> {
  const thumb = await encodeChatThumb(base64, 'image/png');
  return new Promise((resolve) =>
    Image.getSize(
      thumb,
      (width, height) =>
        resolve(`thumb ${width}x${height} ${thumb.slice(0, 16)} from ${base64.length} b64 chars`),
      () => resolve('thumb getSize failed'),
    ),
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.chat.backdrop },
  status: {
    ...ui.type.caption,
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
