/** Mock-ups of chat composers in the style of other apps. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  Chip,
  Composer,
  Field,
  Glyph,
  Glyphs,
  MOCK_GREY,
  Round,
  Row,
  Slab,
  SmallText,
  Space,
} from './mockComposer';

export type InputStyleVariant = { id: string; name: string; description: string; preview: ReactNode };

const GLASS = {
  backgroundColor: 'rgba(255, 255, 255, 0.15)',
  borderWidth: 1,
  borderColor: 'rgba(255, 255, 255, 0.3)',
};

export const inputStyleVariants: readonly InputStyleVariant[] = [
  {
    id: 'slack',
    name: 'Slack Style',
    description: 'Minimalist with icon-only buttons',
    preview: (
      <Composer>
        <Row>
          <Glyphs
            names={['at', 'happy-outline', 'mci:format-bold', 'mci:format-italic', 'mci:link-variant']}
          />
          <Space />
          <Glyph name="code-slash" />
        </Row>
        <Row>
          <Glyph name="add" />
          <Field
            placeholder="Message"
            style={{ height: 36, borderWidth: 1, borderColor: '#DDDDDD', borderRadius: 6 }}
          />
          <Glyph name="send" color="#007A5A" />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'openai',
    name: 'OpenAI Style',
    description: 'Clean with subtle rounded corners',
    preview: (
      <Composer>
        <Field
          placeholder="Message ChatGPT..."
          style={{ minHeight: 48, paddingRight: 6, borderWidth: 1, borderColor: '#E5E5E5', borderRadius: 24 }}
        >
          <Round name="arrow-up" size={36} background="#000000" />
        </Field>
        <Row>
          <Chip icon="attach" />
          <Chip icon="image" />
          <Chip label="GPT-4" />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'discord',
    name: 'Discord Style',
    description: 'Dark mode with attachment button',
    preview: (
      <Composer background="#313338">
        <Field
          placeholder="Message #general"
          placeholderColor="#949BA4"
          leading={<Glyph name="add-circle" color="#B5BAC1" />}
          style={{ backgroundColor: '#383A40', borderRadius: 8 }}
        >
          <Glyphs names={['mci:file-gif-box', 'happy-outline']} color="#B5BAC1" />
        </Field>
        <Row>
          <Glyphs names={['gift-outline', 'mci:note-outline', 'game-controller']} color="#B5BAC1" />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'whatsapp',
    name: 'WhatsApp Style',
    description: 'Green accents with circular buttons',
    preview: (
      <Composer background="#EFEAE2">
        <Row>
          <Field
            placeholder="Type a message"
            leading={<Glyph name="happy-outline" />}
            style={{ minHeight: 48, backgroundColor: '#FFFFFF', borderRadius: 24 }}
          >
            <Glyphs names={['attach', 'camera']} />
          </Field>
          <Round name="mic" size={48} background="#25D366" />
        </Row>
        <Row>
          {['Photo', 'Video', 'Document'].map((label) => (
            <Chip key={label} label={label} color="#075E54" background="#DCF8C6" />
          ))}
        </Row>
      </Composer>
    ),
  },
  {
    id: 'telegram',
    name: 'Telegram Style',
    description: 'Flat design with sharp corners',
    preview: (
      <Composer>
        <Row style={{ paddingTop: 12, borderTopWidth: 1, borderColor: '#E0E0E0' }}>
          <Glyph name="attach" />
          <Field placeholder="Message" style={{ backgroundColor: '#F4F4F5', borderRadius: 18 }} />
          <Glyph name="mic" />
          <Round name="send" size={36} background="#0088CC" />
        </Row>
        <Row>
          <Glyphs
            names={['happy-outline', 'mci:note-outline', 'location', 'timer-outline']}
            color="#0088CC"
          />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'linear',
    name: 'Linear Style',
    description: 'Modern with subtle gradients',
    preview: (
      <Composer>
        <Field
          placeholder="Add a comment..."
          style={{ paddingRight: 6, borderWidth: 1, borderColor: '#E2E4E9', borderRadius: 8 }}
        >
          <Chip label="Comment" color="#FFFFFF" background="#5E6AD2" square />
        </Field>
        <Row>
          <Glyphs names={['at', 'mci:tag-outline', 'code-slash', 'attach']} size={18} />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'notion',
    name: 'Notion Style',
    description: 'Minimal with "/" command hint',
    preview: (
      <Composer>
        <Field
          placeholder="Type '/' for commands"
          style={{ borderWidth: StyleSheet.hairlineWidth, borderColor: '#C8C8C5', borderRadius: 3 }}
        />
        <Row>
          {['Add icon', 'Add cover', 'Add comment'].map((label) => (
            <Chip key={label} label={label} background="transparent" square />
          ))}
        </Row>
      </Composer>
    ),
  },
  {
    id: 'github',
    name: 'GitHub Style',
    description: 'Developer-focused with markdown hint',
    preview: (
      <Composer>
        <View style={{ borderWidth: 1, borderColor: '#D0D7DE', borderRadius: 6 }}>
          <Row style={{ padding: 8, borderBottomWidth: 1, borderColor: '#D0D7DE' }}>
            <Glyphs
              names={[
                'mci:format-bold',
                'mci:format-italic',
                'mci:code-tags',
                'mci:link-variant',
                'mci:format-list-bulleted',
                'mci:format-list-numbered',
              ]}
              size={18}
            />
          </Row>
          <Field
            placeholder="Leave a comment"
            multiline
            style={{ minHeight: 60, alignItems: 'flex-start', paddingVertical: 8 }}
          />
        </View>
        <Row>
          <SmallText color={MOCK_GREY}>Markdown is supported</SmallText>
          <Space />
          <Chip label="Cancel" color="#24292F" background="#F6F8FA" square />
          <Chip label="Comment" color="#FFFFFF" background="#1F883D" square />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'imessage',
    name: 'Apple Messages',
    description: 'iOS native messaging style',
    preview: (
      <Composer>
        <Row>
          <Round name="camera" size={34} background="#007AFF" />
          <Field placeholder="iMessage" style={{ backgroundColor: '#E9E9EB', borderRadius: 18 }} />
          <Round name="arrow-up" size={34} background="#007AFF" />
        </Row>
        <Row>
          <Glyphs names={['apps', 'images', 'mci:note-outline', 'musical-notes']} color="#007AFF" />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'material',
    name: 'Material Design',
    description: "Google's design language",
    preview: (
      <Composer>
        <View>
          <SmallText color="#6200EE">Message</SmallText>
          <Field
            placeholder="Type your message"
            style={{ paddingHorizontal: 0, borderBottomWidth: 2, borderColor: '#6200EE' }}
          >
            <Glyph name="mci:send" color="#6200EE" />
          </Field>
        </View>
        <Row>
          {['attach', 'image', 'mic', 'location'].map((name) => (
            <Round key={name} name={name} size={40} color="#6200EE" background="#EFE5FD" />
          ))}
        </Row>
      </Composer>
    ),
  },
  {
    id: 'brutalist',
    name: 'Brutalist Style',
    description: 'Bold borders and high contrast',
    preview: (
      <Composer background="#FFEB3B">
        <Row>
          <Field
            placeholder="TYPE HERE!"
            placeholderColor="#000000"
            bold
            style={{ height: 48, backgroundColor: '#FFFFFF', borderWidth: 4, borderColor: '#000000' }}
          />
          <Slab label="SEND" color="#FFFFFF" background="#000000" />
        </Row>
        <Row>
          <Slab label="BOLD" color="#FFFFFF" background="#000000" />
          <Slab label="ITALIC" color="#000000" background="#FFFFFF" />
          <Slab label="LINK" color="#FFFFFF" background="#D50000" />
        </Row>
      </Composer>
    ),
  },
  {
    id: 'glassmorphism',
    name: 'Glassmorphism',
    description: 'Translucent with blur effects',
    preview: (
      <Composer background="#1A1A2E">
        <Field
          placeholder="Type a message..."
          placeholderColor="rgba(255, 255, 255, 0.7)"
          style={{ ...GLASS, minHeight: 48, paddingRight: 6, borderRadius: 24 }}
        >
          <Round name="send" size={36} background="rgba(255, 255, 255, 0.25)" />
        </Field>
        <Row>
          {['attach', 'image', 'sparkles'].map((name) => (
            <Round key={name} name={name} size={40} background="rgba(255, 255, 255, 0.15)" />
          ))}
        </Row>
      </Composer>
    ),
  },
];
