/** The content of one conversation's composer, whose text is saved as the conversation's draft. */
import { createStore, type StoreApi } from 'zustand';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { loadSessionDrafts } from '@/sync/settings/persistence';
import { withMaterialApart, withMaterialInText } from '@/sync/share/shareMessage';
import { storage } from '@/sync/store/storage';
import {
  type ComposerContent,
  EMPTY_COMPOSER,
  withMessageBack,
  withoutSent,
} from '@/sync/submissions/composerContent';
import {
  type ActivatedSkill,
  composeOutboxMessage,
  type OutboxMessage,
} from '@/sync/submissions/outboxMessage';
import { buildOutboxSendPayload, readSentText } from '@/sync/submissions/sendPayload';
import { dropUnsentTexts, textsInComposer, type UnsentMessage } from '@/sync/submissions/unsentTexts';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import type { Clock } from '@/utils/clock';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { createDraftKeeper } from './draftKeeper';

export type ComposerState = ComposerContent & {
  /** The text is being sent as an answer. If it turns out not to be one, it is sent as a message. */
  isSending: boolean;
};

export type ComposerHolder = ReturnType<typeof createComposerHolder>;

/** The suggestions belong to the last answer, and the conversation has moved on. */
function dropPromptSuggestions(sessionId: string): void {
  const { sessions, applySessions } = storage.getState();
  const session = sessions.get(sessionId);
  if (session?.promptSuggestions?.length) applySessions([{ ...session, promptSuggestions: [] }]);
}

/** What the user composed, as the composer shows it. */
const partsOf = (unsent: UnsentMessage) => withMaterialApart({ id: unsent.id, ...readSentText(unsent) });

function withUnsentBack(current: ComposerContent, unsent: UnsentMessage): ComposerContent {
  const sent = partsOf(unsent);
  const composed = { ...sent, images: [], goalMode: false, goalBudget: null };
  const back = withMessageBack(current, composeOutboxMessage(composed));
  // It was in the composer before, and the draft has kept its words.
  return hasParagraphs(current.text, sent.text) ? { ...back, text: current.text } : back;
}

/**
 * The text to be saved as the draft. Words of undelivered messages that are in the session's composer may be missing in it:
 * the user has removed or changed them if this window has shown them before; if not, another window has put them there,
 * and this text would overwrite them.
 */
function withWordsFromOtherWindows(sessionId: string, text: string, before: string): string {
  const missing = textsInComposer(sessionId).filter((unsent) => !hasParagraphs(text, wordsOf(unsent)));
  const isRemoved = (unsent: UnsentMessage) => hasParagraphs(before, wordsOf(unsent));
  dropUnsentTexts(
    sessionId,
    missing.filter(isRemoved).map(({ id }) => id),
  );
  const overwritten = missing.filter((unsent) => !isRemoved(unsent)).map(wordsOf);
  return overwritten.length > 0 ? [...overwritten, text].filter((part) => part.trim()).join('\n\n') : text;
}

const wordsOf = (unsent: UnsentMessage) => partsOf(unsent).text;

const hasParagraphs = (text: string, words: string) => withoutParagraphs(text, words) !== null;

/** The text without these paragraphs, or null if they are not in it as they were. */
function withoutParagraphs(text: string, removed: string): string | null {
  if (!removed) return text;
  const framed = `\n\n${text}\n\n`;
  const at = framed.indexOf(`\n\n${removed}\n\n`);
  if (at === -1) return null;
  const parts = [framed.slice(2, at), framed.slice(at + removed.length + 4, -2)];
  return parts.filter(Boolean).join('\n\n');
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
      save: (text) => {
        storage.getState().updateSessionDraft(sessionId, text);
        return (loadSessionDrafts()[sessionId] ?? '') === (text.trim() && text);
      },
      show: (text) => store.setState({ text }),
      complete: (text, before) => withWordsFromOtherWindows(sessionId, text, before),
    },
    clock,
  );
  /** The restored message, until the user types. */
  let untouched: UnsentMessage | null = null;
  const write = (text: string) => {
    untouched = null;
    // A message that comes back may contain an answer with a password, which would show here and in the saved draft.
    keeper.write(withoutHiddenValues(text));
  };
  const replace = ({ text, ...rest }: ComposerContent) => {
    store.setState(rest);
    write(text);
  };

  return {
    sessionId,
    store,
    /** The current content, even before the next render. */
    content: store.getState,

    /** Sets the text that the user has typed. */
    type: (text: string) => {
      untouched = null;
      keeper.type(text);
    },
    /** Sets a text that the app writes for the user: dictation, a chosen prompt, a quote. */
    write,

    /** Restores messages that were not delivered, before the text that is being typed. */
    putUnsentBack: (messages: readonly UnsentMessage[]) => {
      replace(messages.reduceRight(withUnsentBack, store.getState()));
      untouched = (messages.length === 1 && messages[0]) || null;
    },
    /** Removes a message that has arrived after all. If the user has changed its text, it stays, as a new message. */
    takeArrivedAway: (message: UnsentMessage) => {
      const { text, skills, attachments } = partsOf(message);
      const rest = withoutParagraphs(keeper.text(), withoutHiddenValues(text));
      if (rest === null) return;
      const isIn = (sent: readonly { id: string }[], id: string) => sent.some((other) => other.id === id);
      replace({
        ...store.getState(),
        text: rest,
        skills: store.getState().skills.filter(({ id }) => !isIn(skills, id)),
        attachments: store.getState().attachments.filter(({ id }) => !isIn(attachments, id)),
      });
    },
    /** The id of the undelivered message of which the agent would get exactly the same text, or null. */
    unsentId: ({ images, skills, goalMode, ...written }: ComposerContent) => {
      if (!untouched || images.length > 0 || goalMode) return null;
      const { text, attachments } = withMaterialInText({
        text: written.text,
        attachments: [...written.attachments],
      });
      const again = buildOutboxSendPayload(text, skills, false, null, attachments);
      return again.text === untouched.text ? untouched.id : null;
    },

    saveDraft: keeper.flush,
    /** Takes over a draft that another window or another part of the app has written. */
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
    /** Does nothing if the attachment has been removed meanwhile. */
    changeAttachment: (attachmentId: string, change: Partial<ComposerAttachment>) =>
      store.setState(({ attachments }) => ({
        attachments: attachments.map((attachment) =>
          attachment.id === attachmentId ? { ...attachment, ...change } : attachment,
        ),
      })),

    /** Removes what was sent, and keeps what was added meanwhile. */
    takeAway: (sent: ComposerContent) => {
      replace(withoutSent(store.getState(), sent));
      dropPromptSuggestions(sessionId);
    },
    putBack: (message: OutboxMessage) =>
      replace(withMessageBack(store.getState(), withMaterialApart(message))),
  };
}
