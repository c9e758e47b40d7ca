/** A web page that an agent reads: its address, what it looks for there, and the text that it got. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { ToolSectionView } from '../ToolPieces';
import { inputOf } from '../toolRule';
import type { ToolViewProps } from '../toolViewTypes';
import { IconLine } from './IconLine';
import { FETCH_PREVIEW_CHARS } from './searchText';
import { TextPreview } from './TextPreview';

export function FetchView({ tool: { state, result, input } }: ToolViewProps) {
  const { url, prompt } = inputOf({ input });
  const page = state === 'completed' && typeof result === 'string' ? result : '';
  if (state !== 'running' && !page) return null;
  return (
    <ToolSectionView>
      <View style={styles.fetch}>
        {typeof url === 'string' && !!url && <Address url={url} />}
        {state === 'running' && typeof prompt === 'string' && !!prompt && (
          <Text numberOfLines={2} style={styles.prompt}>
            {prompt}
          </Text>
        )}
        {!!page && <TextPreview text={page} previewChars={FETCH_PREVIEW_CHARS} />}
      </View>
    </ToolSectionView>
  );
}

function Address({ url }: { url: string }) {
  const { colors } = useUnistyles().theme;
  // Anything but a web address is refused, and nothing happens then.
  const open = () => void openExternalUrl(url).catch(() => {});
  return (
    <PlainPressable role="link" onPress={open} style={styles.address}>
      <IconLine icon="link-outline" text={url} color={colors.textLink} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  fetch: { gap: ui.space[2] },
  address: { alignSelf: 'flex-start', maxWidth: '100%' },
  prompt: { ...ui.type.label, color: theme.colors.textSecondary },
}));
