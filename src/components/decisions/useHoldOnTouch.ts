import { useRef } from 'react';
import type { UserQuestion } from '@/attention/userQuestion';
import { holdUserQuestion } from '@/attention/userQuestionOperations';

/** Requests more time from the machine when the user begins to answer, once for each question. */
export function useHoldOnTouch(): (question: UserQuestion) => void {
  const extendedId = useRef<string>(undefined);
  return (question) => {
    if (question.held || extendedId.current === question.id) return;
    extendedId.current = question.id;
    void holdUserQuestion(question);
  };
}
