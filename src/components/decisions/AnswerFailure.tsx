import { Text } from '@/components/ui/Text';
import { dockStyles } from './dockStyles';

/** Stands beside the buttons with which an agent was answered: it did not get the answer, and they can be pressed again. */
export function AnswerFailure({ text, testID }: { text: string | null | undefined; testID?: string }) {
  if (!text) return null;
  return (
    <Text accessibilityRole="alert" style={dockStyles.error} testID={testID}>
      {text}
    </Text>
  );
}
