import { FailureText, type FailureTextProps } from '../StatusText';

/** Stands beside the buttons with which an agent was answered: it did not get the answer, and they can be pressed again. */
export function AnswerFailure({
  text,
  color = 'textDestructive',
  testID,
}: Pick<FailureTextProps, 'color' | 'testID'> & { text: string | null | undefined }) {
  return text ? (
    <FailureText color={color} testID={testID}>
      {text}
    </FailureText>
  ) : null;
}
