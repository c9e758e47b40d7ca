import { rememberEach } from '@/utils/remember';
import { useStorage } from '../store/storage';
import { wobbaFailureFold } from './texts/threadReports';

const foldOf = rememberEach(wobbaFailureFold);

/** Whether a message only repeats a failure. All rows share one walk through the messages; without an id there is none. */
export function useWobbaFailureFold(sessionId: string, messageId: string | null): boolean {
  return useStorage(({ sessionMessages }) => {
    const messages = sessionMessages.get(sessionId)?.messages;
    return !!messageId && !!messages && foldOf(messages).has(messageId);
  });
}
