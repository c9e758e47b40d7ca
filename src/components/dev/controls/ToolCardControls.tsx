/** Tool cards in each state, a permission request, and a tool call on its own screen. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PermissionRequestCard } from '@/components/tools/permission/PermissionRequestCard';
import { ToolFullView } from '@/components/tools/ToolFullView';
import { ToolView } from '@/components/tools/ToolView';
import { ChoicePill } from '@/components/ui/ChoicePill';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { ControlRow, ControlSection } from './ControlSection';

const call = (name: string, more: Partial<ToolCall>): ToolCall => ({
  name,
  state: 'completed',
  input: {},
  createdAt: 0,
  startedAt: 0,
  completedAt: 1,
  description: null,
  callId: name,
  ...more,
});

const COMMAND = { command: 'rm -r beds/north' };
const QUESTIONS = {
  questions: [
    {
      header: 'Plant',
      question: 'What shall we plant?',
      options: [{ label: 'Beans', description: 'They climb' }, { label: 'Carrots' }],
    },
  ],
};

const CARDS = {
  Running: call('Bash', { state: 'running', input: { command: 'npm test' } }),
  Printed: call('Bash', {
    input: { command: 'npm run report' },
    result: {
      stdout: `Bed 1: ${'tomatoes, basil, marigolds, '.repeat(8)}\nBed 2: beans`,
      stderr: 'Bed 3 has no plants.',
    },
  }),
  'What is left': call('TodoWrite', {
    input: {
      explanation: 'The beds come before the fence.',
      todos: [
        { content: 'Measure the beds', status: 'completed' },
        { content: 'Choose the plants', status: 'in_progress' },
        { content: 'Mend the fence', status: 'pending' },
      ],
    },
  }),
  Completed: call('Read', { input: { file_path: 'beds.md' }, result: '# Beds' }),
  Failed: call('WebSearch', { state: 'error', input: { query: 'carrots' }, result: 'The search timed out.' }),
  'Called off': call('Edit', {
    state: 'error',
    input: { file_path: 'beds.md' },
    result: '<tool_use_error>The file has changed.</tool_use_error>',
  }),
  Allowed: call('Bash', { input: COMMAND, result: 'Done', permission: { id: 'a', status: 'approved' } }),
  Refused: call('clear_bed', {
    state: 'error',
    input: { bed: 'north' },
    result: 'No',
    permission: { id: 'r', status: 'denied' },
  }),
  'Making an image': call('generate_image', { state: 'running', input: { prompt: 'The garden in June' } }),
  'From a tool server': call('mcp__garden_sensors__read_all', { result: '{}' }),
  'No output': call('water_bed', { description: 'Waters one bed.', input: { bed: 'south' }, result: '' }),
} satisfies Record<string, ToolCall>;

type CardName = keyof typeof CARDS;

const NAMES: CardName[] = ['Completed', 'No output', 'Printed', 'Failed', 'Running'];

export function ToolCardControls() {
  const [opened, setOpened] = useState<CardName>('Completed');
  return (
    <ControlSection title="Tool calls">
      <View style={styles.cards} testID="tool-card-samples">
        {Object.entries(CARDS).map(([name, tool]) => (
          <ToolView key={name} tool={tool} sessionId="sample" />
        ))}
      </View>
      <View style={styles.cards}>
        <PermissionRequestCard
          sessionId="sample"
          metadata={null}
          pendingPermission={{ id: 'p', tool: 'Bash', arguments: COMMAND, originAgentLabel: 'Gardener' }}
          variant="card"
        />
        <PermissionRequestCard
          sessionId="sample"
          metadata={null}
          pendingPermission={{ id: 'q', tool: 'AskUserQuestion', arguments: QUESTIONS }}
        />
      </View>
      <ControlRow label="On a screen of its own">
        {NAMES.map((name) => (
          <ChoicePill key={name} label={name} selected={name === opened} onPress={() => setOpened(name)} />
        ))}
      </ControlRow>
      <View style={styles.screen}>
        <ToolFullView key={opened} tool={CARDS[opened]} sessionId="sample" />
      </View>
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  cards: {
    maxWidth: ui.content.reading,
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.backdrop,
  },
  screen: { height: 480, borderRadius: ui.radius.card, overflow: 'hidden' },
}));
