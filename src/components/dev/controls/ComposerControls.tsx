import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { AgentInput } from '@/components/composer/AgentInput';
import { ComposerControlButton, ComposerIconButton } from '@/components/composer/ComposerControlButton';
import { ComposerPlusMenu } from '@/components/composer/ComposerPlusMenu';
import type { ComposerPlusItem } from '@/components/composer/plusMenu';
import { Icon } from '@/components/ui/icons/Icon';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { ui } from '@/theme/sizeTokens';
import { ThreadChatInput } from '../thread/ThreadChatInput';
import { ControlRow, ControlSection } from './ControlSection';

const ignore = () => {};
const TONES = ['muted', 'primary', 'destructive'] as const;
const BLUE_SQUARE =
  'data:image/svg+xml,%3Csvg xmlns="http://www.w3.org/2000/svg" width="9" height="9"%3E%3Crect width="9" height="9" fill="%232BACCC"/%3E%3C/svg%3E';
const IMAGE = { uri: BLUE_SQUARE, media_type: 'image/svg+xml', data: '' };
const QUEUED = ['Then water the beans', 'And the kale', 'And tell me when all is done'].map(
  (text, index) => ({
    id: `${index}`,
    text,
    images: index === 1 ? Array(6).fill(IMAGE) : [],
    skills: [],
    attachments: [],
    goalMode: false,
    goalBudget: null,
    createdAt: 0,
  }),
);
const ITEMS: readonly ComposerPlusItem[] = [
  { id: 'image', label: 'Add images', detail: '2 selected', icon: 'image-outline', onPress: ignore },
  { id: 'file', label: 'Upload files', icon: 'document-attach-outline', onPress: ignore },
  { id: 'clear', label: 'Clear', icon: 'trash-outline', destructive: true, onPress: ignore },
];

export function ComposerControls() {
  const { status, ink } = useUnistyles().theme.colors;
  const [text, setText] = useState('The beans first, please.');
  const [images, setImages] = useState<ComposerImage[]>([IMAGE, IMAGE]);
  const [simpleText, setSimpleText] = useState('');
  const [isMenuOpen, setMenuOpen] = useState(false);
  return (
    <ControlSection title="Composer">
      {[{}, { disabled: true }, { loading: true }].map((state) => (
        <ControlRow key={JSON.stringify(state)} label={Object.keys(state)[0]}>
          {TONES.map((tone) => (
            <ComposerControlButton
              key={tone}
              tone={tone}
              onPress={ignore}
              accessibilityLabel={tone}
              {...state}
            >
              {(tint) => <Icon name="arrow-up" size={18} color={tint} />}
            </ComposerControlButton>
          ))}
        </ControlRow>
      ))}
      <AgentInput
        content={{
          value: text,
          onChangeText: setText,
          placeholder: 'Type a message',
          pendingImages: images,
          onRemoveImage: (removed) => setImages(images.filter((_, index) => index !== removed)),
          replyTo: { excerpt: 'Shall I water them all?' },
          onCancelReply: ignore,
        }}
        sending={{
          onSend: () => setText(''),
          showAbortButton: true,
          onAbort: async () => {},
          queuedMessages: QUEUED,
          onSteerQueued: ignore,
        }}
      />
      <ThreadChatInput
        value={simpleText}
        onChangeText={setSimpleText}
        onSend={() => setSimpleText('')}
        placeholder="Ask me anything"
        supportsVision
        pendingImages={images}
        onAddImage={(image) => setImages([...images, image])}
        onRemoveImage={(removed) => setImages(images.filter((_, index) => index !== removed))}
        selectedSkills={[{ id: 'sow', name: 'sow' }]}
        permissionMode="plan"
        modelName="A model"
        onModelPress={ignore}
        onClear={ignore}
        autocompleteOptions={[{ id: 'beans', description: 'in the sunny bed' }, { id: 'kale' }]}
        connectionStatus={{ text: 'connected', color: ink.status.connected, dotColor: status.connected }}
      />
      <View style={styles.menuRow}>
        <ComposerPlusMenu open={isMenuOpen} items={ITEMS} onClose={() => setMenuOpen(false)} />
        <ComposerIconButton
          accessibilityLabel="Plus menu"
          icon="add"
          onPress={() => setMenuOpen(!isMenuOpen)}
          testID="plus-menu-sample"
        />
      </View>
    </ControlSection>
  );
}

const styles = StyleSheet.create({
  menuRow: { padding: ui.space[2], paddingTop: 180 },
});
