/**
 * Lets the user choose the background of conversations: the theme's colour, another colour, a gradient or a
 * picture.
 */
import { Image } from 'expo-image';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { touchGap } from '@/components/ui/hitArea';
import { SettingsSection } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { ChatBackground } from '@/theme/themeSpec';
import { semiBoldText } from '@/theme/typography';
import { ColorField } from './ColorField';
import { ColorColumns, Hint, Segmented } from './ThemeControls';
import { THEME_SWATCHES } from './themeDraft';
import { formatImageSize, storedImageBytes } from './themeImage';
import type { ThemeEditor } from './useThemeEditor';

const THUMBNAIL = { width: 108, height: 68 };
const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;
const DIM_PERCENTS = ['0', '20', '40', '60', '80'] as const;

export function ChatBackgroundSection({ editor }: { editor: ThemeEditor }) {
  const { appearance, inherited, setChat } = editor;
  const { chat } = editor.variant;
  const swatches = THEME_SWATCHES[appearance].background;
  return (
    <SettingsSection title={t('settingsUi.chatBackground')}>
      <Surface border style={styles.card}>
        <Segmented
          testIDPrefix="theme-chat"
          options={[
            { key: 'none', label: t('settingsUi.followTheme') },
            { key: 'solid', label: t('settingsUi.solid') },
            { key: 'gradient', label: t('settingsUi.gradient') },
            { key: 'image', label: t('settingsUi.image') },
          ]}
          selected={chat?.kind ?? 'none'}
          onChange={editor.chooseChat}
        />
        {chat?.kind === 'solid' && (
          <ColorColumns>
            <ColorField
              label={t('settingsUi.backgroundColor')}
              value={chat.color}
              inherited={inherited.chat.backdrop}
              swatches={swatches}
              onChange={(color) => setChat({ kind: 'solid', color })}
              onReset={() => setChat(undefined)}
              testID="theme-chat-color"
            />
          </ColorColumns>
        )}
        {chat?.kind === 'gradient' && (
          <ColorColumns>
            <ColorField
              label={t('settingsUi.gradientStart')}
              value={chat.from}
              inherited={inherited.chat.backdrop}
              swatches={swatches}
              onChange={(from) => setChat({ ...chat, from })}
              testID="theme-chat-from"
            />
            <ColorField
              label={t('settingsUi.gradientEnd')}
              value={chat.to}
              inherited={inherited.surfaceHigh}
              swatches={swatches}
              onChange={(to) => setChat({ ...chat, to })}
              testID="theme-chat-to"
            />
          </ColorColumns>
        )}
        {chat?.kind === 'image' && (
          <ChatImageEditor
            image={chat}
            onPick={editor.pickImage}
            onDim={(dim) => setChat({ ...chat, dim })}
            onRemove={() => setChat(undefined)}
          />
        )}
        {(chat?.kind === 'gradient' || chat?.kind === 'image') && <Hint>{t('settingsUi.overlayHint')}</Hint>}
      </Surface>
    </SettingsSection>
  );
}

function ChatImageEditor({
  image,
  onPick,
  onDim,
  onRemove,
}: {
  image: Extract<ChatBackground, { kind: 'image' }>;
  onPick: () => void;
  onDim: (dim: number) => void;
  onRemove: () => void;
}) {
  return (
    <View style={styles.image} testID="theme-chat-image-editor">
      <View style={styles.beside}>
        <View style={styles.thumbnail}>
          <Image source={{ uri: image.uri }} contentFit="cover" accessibilityLabel="" style={FILL} />
          {image.dim > 0 && <View style={[FILL, styles.black, { opacity: image.dim }]} />}
        </View>
        <View style={styles.words}>
          <Hint>{t('settingsSweep.savedImage', { size: formatImageSize(storedImageBytes(image.uri)) })}</Hint>
          <View style={styles.buttons}>
            <Button
              label={t('settingsUi.changeImage')}
              variant="secondary"
              size="compact"
              onPress={onPick}
              testID="theme-chat-image-pick"
            />
            <Button
              label={t('settingsUi.remove')}
              variant="ghost"
              size="compact"
              onPress={onRemove}
              testID="theme-chat-image-clear"
            />
          </View>
        </View>
      </View>
      <View style={styles.dim}>
        <Text style={styles.label}>{t('settingsUi.dim')}</Text>
        <Hint>{t('settingsUi.dimHint')}</Hint>
        <Segmented
          testIDPrefix="theme-chat-dim"
          options={DIM_PERCENTS.map((key) => ({
            key,
            label: key === '0' ? t('settingsUi.none') : `${key}%`,
          }))}
          selected={String(Math.round(image.dim * 100))}
          onChange={(key) => onDim(Number(key) / 100)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[4] },
  image: { gap: ui.space[4] },
  beside: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  words: { flex: 1, gap: ui.space[2] },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[2]) },
  thumbnail: {
    ...THUMBNAIL,
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    overflow: 'hidden',
  },
  black: { backgroundColor: '#000000' },
  dim: { gap: ui.space[2] },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
}));
