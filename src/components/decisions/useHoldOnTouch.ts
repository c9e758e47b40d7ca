import { useRef } from 'react';
import type { UserQuestion } from '@/attention/userQuestion';
import { holdUserQuestion } from '@/attention/userQuestionOperations';

/** Asks the machine for more time once the user begins to answer, once for each question. */
export function useHoldOnTouch(): (question: UserQuestion) => void {
  const asked = useRef<string>(undefined);
  return (question) => {
    if (question.held || asked.current === question.id) return;
    asked.current = question.id;
    void holdUserQuestion(question);
  };
}
