/** The screen of a conversation with made-up messages, without a machine. */
import { useEffect, useState } from 'react';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { debugMessages } from './fixtures/debugMessages';
import { seedFixtureConversation } from './fixtures/seededConversation';

const SESSION_ID = 'route-status-main';

export function StatusRouteFixture() {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    const unseed = seedFixtureConversation({ id: SESSION_ID }, debugMessages);
    setReady(true);
    return unseed;
  }, []);
  return isReady && <ThreadSessionPage id={SESSION_ID} wobbaName="实际路由 fixture" />;
}
