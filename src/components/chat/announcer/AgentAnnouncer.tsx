/** Has screen readers say what agents do and ask, in this conversation and in others. Draws nothing. */
import { useEffect } from 'react';
import { humanThreadName } from '@/attention/cardSource';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { markdownPlainText } from '@/components/markdown/markdownPlainText';
import { announce } from '@/platform/announce';
import { wobbaReplyMarkdown } from '@/sync/personas/texts/replyText';
import { wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { isUntitledChatSentinel } from '@/sync/session/untitledChat';
import { storage } from '@/sync/store/storage';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { classifyHumanError, headlineFor } from '../errors/humanError';
import { agentNameOf } from '../speaker';
import { type AgentRequest, openRequests } from './agentRequests';
import { followTurns, type TurnNews } from './agentTurns';

/** Some requests are answered by a rule at once, and a request and its card may arrive one after the other. */
const ASKED_AFTER_MS = 400;
/** Two minutes of speech. Nobody can go back in it: the rest is read in the conversation. */
const SPOKEN_MAX_CHARS = 2000;

/**
 * The empty dependency lists start both effects once per mount, and the function that each returns
 * ends its subscriptions on unmount. A second mounted copy would say everything twice.
 */
export function AgentAnnouncer() {
  useEffect(announceTurns, []);
  useEffect(announceRequests, []);
  return null;
}

function announceTurns(): () => void {
  const { follow, join } = followTurns(isInFront);
  const tell = (allNews: TurnNews[]) => {
    for (const news of allNews) announce(turnInWords(news));
  };
  // Runs at each change of the question store, not just when a claim is added. That is harmless,
  // because join returns no news for a turn that it already follows.
  const joinShown = () => {
    const state = storage.getState();
    for (const sessionId of userQuestionStore.getState().claims.keys()) tell(join(sessionId, state));
  };
  // Picks up conversations that were claimed before this effect ran, without waiting for a store
  // to change.
  joinShown();
  const ends = [
    userQuestionStore.subscribe(joinShown),
    storage.subscribe((state, before) => {
      tell(follow(state, before));
      // Until the data is ready, join ignores every conversation, and follow skips the sessions in
      // the very update that makes it ready. So turns already under way are joined here.
      if (state.isDataReady !== before.isDataReady) joinShown();
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
}

function announceRequests(): () => void {
  // Ids are never removed, so a request that shows up again under a known id stays silent for as
  // long as the component is mounted.
  const known = new Set<string>();
  /** The machines whose first list of cards has come: whatever that holds has waited for a while. */
  const listed = new Set<string>();
  const timers = new Set<ReturnType<typeof setTimeout>>();

  // A silent look still records the ids. Requests that it finds count as old from then on.
  const look = (silently = false) => {
    for (const request of currentRequests()) {
      // A null must not get into the known ids, or each later request with a null id would pass
      // for a known one.
      const ids = request.ids.filter((id) => id !== null);
      // One shared id is enough. If ["r1"] is known and a card comes with ["c1", "r1"], the card
      // is not new, but "c1" becomes known as well.
      const isNew = !ids.some((id) => known.has(id));
      for (const id of ids) known.add(id);
      const { machineId } = request;
      if (!isNew || silently || (machineId && !listed.has(machineId))) continue;
      const timer = setTimeout(() => {
        timers.delete(timer);
        announceRequest(ids);
      }, ASKED_AFTER_MS);
      timers.add(timer);
    }
    // This comes after the loop over the requests on purpose: cards that arrive together with
    // their machine's first entry without an error still find it unlisted, and are recorded
    // without being announced.
    for (const [machineId, error] of useDecisionDockStore.getState().errors) {
      if (!error) listed.add(machineId);
    }
  };

  // What is open already at mount is recorded and not read out.
  look(true);
  const ends = [
    storage.subscribe((state, before) => {
      // The sessions that arrive before the data is ready are the initial load, so their requests
      // are only recorded.
      if (state.sessions !== before.sessions) look(!before.isDataReady);
    }),
    useDecisionDockStore.subscribe(() => look()),
    userQuestionStore.subscribe(() => look()),
    secretPromptStore.subscribe(() => look()),
  ];
  return () => {
    for (const end of ends) end();
    // Without this, a request could still be announced after unmount.
    for (const timer of timers) clearTimeout(timer);
  };
}

function currentRequests(): AgentRequest[] {
  return openRequests({
    sessions: storage.getState().sessions,
    cards: useDecisionDockStore.getState().cards,
    questions: userQuestionStore.getState().questions,
    secrets: secretPromptStore.getState().prompts,
    isInFront,
  });
}

/**
 * Looks the request up anew after the delay. If it was answered meanwhile, nothing is found and
 * nothing is said. Any of the ids may match, so the card can stand in for its request.
 */
function announceRequest(ids: readonly string[]): void {
  const request = currentRequests().find((open) => open.ids.some((id) => id !== null && ids.includes(id)));
  const words = request?.words();
  if (!request || !words) return;
  const { sessionId } = request;
  const isElsewhere = sessionId && !isInFront(sessionId);
  // Only a request from a conversation that isn't in front gets a note: the title of its thread,
  // or else the name of the agent.
  const note = isElsewhere && (threadTitleOf(sessionId) ?? agentNameOf(sessionId));
  announce(note ? t('common.withNote', { text: words, note }) : words);
}

function turnInWords(news: TurnNews): string {
  const { sessionId } = news;
  const name = agentNameOf(sessionId);
  if (news.kind === 'answering') return t('chatList.answering', { name });
  // An answer is read without the agent's name. The name, and the title if there is one, are said
  // only when the news carries no message.
  if (news.answer) return shortened(answerInWords(news.answer));
  const text = t('chatList.answered', { name });
  const note = threadTitleOf(sessionId);
  return note ? t('common.withNote', { text, note }) : text;
}

/** Null for the main conversation of a persona, and for a thread without a title. */
function threadTitleOf(sessionId: string): string | null {
  const name = storage.getState().sessions.get(sessionId)?.metadata?.name;
  const isMain = wobbaOfConversation(sessionId, useWobbaStore.getState().wobbas) !== null;
  return isMain || isUntitledChatSentinel(name) ? null : humanThreadName(name);
}

function answerInWords({ text, error }: AgentTextMessage): string {
  // The code and the text go to the classifier as one string, and its headline is spoken in place
  // of the raw error text.
  if (error) return headlineFor(classifyHumanError(`${error.code}\n${text}`));
  return markdownPlainText(wobbaReplyMarkdown(text));
}

function shortened(text: string): string {
  // A text of exactly 2000 characters stays whole; one of 2001 loses its last character and gains
  // the ellipsis.
  return text.length > SPOKEN_MAX_CHARS ? `${text.slice(0, SPOKEN_MAX_CHARS)}…` : text;
}

/** A conversation in front claims its questions, since it shows them. */
function isInFront(sessionId: string): boolean {
  return userQuestionStore.getState().claims.has(sessionId);
}
