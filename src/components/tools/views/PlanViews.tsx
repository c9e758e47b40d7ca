/** The plan that an agent proposes, and what is left of the steps that it works through. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { WrappedCodeContext } from '@/components/markdown/markdownContext';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';
import { ToolSectionView } from '../ToolPieces';
import { toolInputSchemas } from '../toolSchemas';
import type { ToolViewProps } from '../toolViewTypes';
import { readTodoCall } from './planReading';

const NO_PLAN = '<empty>';

export function ExitPlanToolView({ tool }: ToolViewProps) {
  const { data } = toolInputSchemas.ExitPlanMode.safeParse(tool.input);
  return (
    <ToolSectionView>
      <View style={styles.plan}>
        <WrappedCodeContext value={tool.permission?.status === 'pending'}>
          <MarkdownView markdown={revealHidden(data?.plan || NO_PLAN)} />
        </WrappedCodeContext>
      </View>
    </ToolSectionView>
  );
}

export function TodoView({ tool }: ToolViewProps) {
  const { explanation, todos } = readTodoCall(tool);
  if (!explanation && todos.length === 0) return null;
  return (
    <ToolSectionView>
      {!!explanation && <Text style={styles.explanation}>{explanation}</Text>}
      <View style={styles.todos}>
        {todos.map(({ content, status }, index) => (
          <Text
            key={index}
            style={[
              styles.todo,
              status === 'in_progress' && styles.current,
              status === 'pending' && styles.pending,
            ]}
          >
            {`☐ ${content}`}
          </Text>
        ))}
      </View>
    </ToolSectionView>
  );
}

const styles = StyleSheet.create((theme) => ({
  plan: { marginTop: -10, paddingHorizontal: ui.space[2] },
  explanation: { ...ui.type.bodySmall, marginBottom: ui.space[2], color: theme.colors.textSecondary },
  todos: { gap: ui.space[1] },
  todo: { ...ui.type.bodySmall, color: theme.colors.text },
  current: { color: theme.colors.ink.status.connecting },
  pending: { color: theme.colors.textSecondary },
}));
