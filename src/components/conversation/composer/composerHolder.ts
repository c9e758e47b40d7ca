/** What one conversation's composer holds, its words kept as the conversation's draft. */
import { createStore, type StoreApi } from 'zustand';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { storage } from '@/sync/store/storage';
import {
  type ComposerContent,
  EMPTY_COMPOSER,
  withMessageBack,
  withoutSent,
} from '@/sync/submissions/composerContent';
import type { ActivatedSkill, OutboxMessage } from '@/sync/submissions/outboxMessage';
import type { UnsentMessage } from '@/sync/submissions/unsentTexts';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import type { Clock } from '@/utils/clock';
import { createDraftKeeper } from './draftKeeper';

export type ComposerState = ComposerContent & {
  /** The words are on their way as an answer. Should they turn out to be none, they go out as a message. */
  isSending: boolean;
};

export type ComposerHolder = ReturnType<typeof createComposerHolder>;

/** They followed from the last answer, and the conversation has gone on. */
function dropPromptSuggestions(sessionId: string): void {
  const { sessions, applySessions } = storage.getState();
  const session = sessions.get(sessionId);
  if (session?.promptSuggestions?.length) applySessions([{ ...session, promptSuggestions: [] }]);
}

export function createComposerHolder(sessionId: string, clock?: Clock) {
  const draft = storage.getState().sessions.get(sessionId)?.draft ?? '';
  const store: StoreApi<ComposerState> = createStore(() => ({
    ...EMPTY_COMPOSER,
    text: draft,
    isSending: false,
  }));
  const keeper = createDraftKeeper(
    draft,
    {
      save: (text) => storage.getState().updateSessionDraft(sessionId, text),
      show: (text) => store.setState({ text }),
    },
    clock,
  );
  /** Holds as long as nobody touches the words. */
  let untouched: UnsentMessage | null = null;
  const write = (text: string) => {
    untouched = null;
    keeper.write(text);
  };
  const replace = ({ text, ...rest }: ComposerContent) => {
    store.setState(rest);
    write(text);
  };

  return {
    sessionId,
    store,
    /** What it holds at this moment, also before the next render. */
    content: store.getState,

    /** The user typed. */
    type: (text: string) => {
      untouched = null;
      keeper.type(text);
    },
    /** The app writes in the user's place: dictation, a chosen prompt, a quote. */
    write,

    /** Puts the words of messages that did not arrive before what is being typed. */
    putUnsentBack: (messages: readonly UnsentMessage[]) => {
      const texts = [...messages.map(({ text }) => text), keeper.text()].filter((text) => text.trim());
      write(texts.join('\n\n'));
      untouched = (texts.length === 1 && messages[0]) || null;
    },
    /** One has arrived after all. Once the user has changed its words, they are new ones. */
    takeArrivedAway: ({ text }: UnsentMessage) => {
      const held = keeper.text();
      if (`${held}\n\n`.startsWith(`${text}\n\n`)) write(held.slice(text.length + 2));
    },
    /** Of the message that these words were already sent as. */
    unsentId: (text: string) => (untouched?.text === text ? untouched.id : null),

    saveDraft: keeper.flush,
    /** Another window, or another part of the app, wrote the conversation's draft. */
    adoptDraft: keeper.adopt,

    replyTo: (replyTo: ReplyTo) => store.setState({ replyTo }),
    cancelReply: () => store.setState({ replyTo: null }),
    setGoalMode: (goalMode: boolean) => store.setState({ goalMode, goalBudget: null }),
    setSending: (isSending: boolean) => store.setState({ isSending }),

    addSkill: (skill: ActivatedSkill) =>
      store.setState(({ skills }) =>
        skills.some(({ id }) => id === skill.id) ? {} : { skills: [...skills, skill] },
      ),
    addInstructions: (skillId: string, instructions: string) =>
      store.setState(({ skills }) => ({
        skills: skills.map((skill) => (skill.id === skillId ? { ...skill, instructions } : skill)),
      })),
    removeSkill: (skillId: string) =>
      store.setState(({ skills }) => ({ skills: skills.filter(({ id }) => id !== skillId) })),

    addImage: (image: ComposerImage) => store.setState(({ images }) => ({ images: [...images, image] })),
    addAttachment: (attachment: ComposerAttachment) =>
      store.setState(({ attachments }) => ({ attachments: [...attachments, attachment] })),
    /** One that was removed meanwhile stays away. */
    changeAttachment: (attachmentId: string, change: Partial<ComposerAttachment>) =>
      store.setState(({ attachments }) => ({
        attachments: attachments.map((held) => (held.id === attachmentId ? { ...held, ...change } : held)),
      })),

    /** What was sent leaves; what came meanwhile stays. */
    takeAway: (sent: ComposerContent) => {
      replace(withoutSent(store.getState(), sent));
      dropPromptSuggestions(sessionId);
    },
    putBack: (message: OutboxMessage) => replace(withMessageBack(store.getState(), message)),
  };
}
