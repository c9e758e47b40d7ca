/**
 * Everything that can surround the text in a conversation's composer, all at once, and the content of an
 * empty conversation.
 */
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { AgentInput } from '@/components/composer/AgentInput';
import { DEFAULT_NEW_SESSION_SUGGESTIONS } from '@/components/conversation/newSessionSuggestions';
import { TodoInputPanel } from '@/components/todos/TodoInputPanel';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import type { GoalState } from '@/sync/session/goalState';
import { ThreadEmptyState } from '../thread/ThreadEmptyState';
import { ControlSection } from './ControlSection';

const ignore = () => {};
const STATUSES = ['completed', 'completed', 'in_progress', 'pending'] as const;
const TODOS = [
  'Measure the beds',
  'Choose the plants',
  'Draw the plan',
  'Order',
  'Dig',
  'Sow',
  'Water',
  'Wait',
].map((content, index) => ({ id: `${index}`, content, status: STATUSES[index] ?? 'pending' }));
const MODEL = LlmProfileSchema.parse({
  id: 'm',
  name: 'A model with a name that is much too long for a chip',
});
const GOAL: GoalState = {
  objective: 'Get every bed of the garden ready for spring, the herbs first',
  status: 'active',
  tokenBudget: 500_000,
  tokensUsed: 12_000,
  consecutiveFailures: 0,
  createdAt: '2026-01-01T00:00:00Z',
  updatedAt: '2026-01-01T00:00:00Z',
};

export function ConversationControls() {
  const { status, ink } = useUnistyles().theme.colors;
  const [text, setText] = useState('');
  const [fastMode, setFastMode] = useState(true);
  return (
    <ControlSection title="Conversation">
      <TodoInputPanel todos={TODOS} />
      <AgentInput
        content={{ value: text, onChangeText: setText, placeholder: 'Type a message' }}
        sending={{ onSend: () => setText('') }}
        connectionStatus={{
          text: 'server connection lost',
          color: ink.status.error,
          dotColor: status.error,
          actionLabel: 'Reconnect',
          onPress: ignore,
          compressionInfo: { text: '45K/200K', color: '#FF9500' },
        }}
        machineName="Garden shed"
        onMachineClick={ignore}
        currentPath="/home/gardener/projects/beds"
        onPathClick={ignore}
        agent={{
          llmProfiles: [MODEL],
          selectedLlmProfileId: 'm',
          onModelPress: ignore,
          runtimeEffort: 'xhigh',
          runtimeEffortLevels: ['default', 'xhigh'],
          onEffortPress: ignore,
          fastMode,
          fastModeSupported: true,
          onFastModeChange: setFastMode,
        }}
        goal={{ goalControlSupported: true, goal: GOAL, onGoalAction: async () => true }}
      />
      <ThreadEmptyState
        name="Gardener"
        description=" "
        avatarId="gardener"
        suggestions={DEFAULT_NEW_SESSION_SUGGESTIONS}
        onSelectSuggestion={ignore}
      />
    </ControlSection>
  );
}
