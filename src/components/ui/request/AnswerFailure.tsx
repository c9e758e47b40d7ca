import { FailureText } from '../StatusText';

/** Stands beside the buttons with which an agent was answered: it did not get the answer, and they can be pressed again. */
export function AnswerFailure({ text, testID }: { text: string | null | undefined; testID?: string }) {
  return text ? <FailureText testID={testID}>{text}</FailureText> : null;
}
