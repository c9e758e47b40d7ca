/** The content of one conversation's composer, whose text is saved as the conversation's draft. */
import { createStore, type StoreApi } from 'zustand';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { loadSessionDrafts } from '@/sync/settings/persistence';
import { withMaterialApart } from '@/sync/share/shareMessage';
import { storage } from '@/sync/store/storage';
import {
  type ComposerContent,
  EMPTY_COMPOSER,
  withMessageBack,
  withoutSent,
} from '@/sync/submissions/composerContent';
import type { ActivatedSkill, OutboxMessage } from '@/sync/submissions/outboxMessage';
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
    },
    clock,
  );
  // A message that comes back may contain an answer with a password, which would show here and in the saved draft.
  const write = (text: string) => keeper.write(withoutHiddenValues(text));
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
    type: keeper.type,
    /** Sets a text that the app writes for the user: dictation, a chosen prompt, a quote. */
    write,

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
