/** Keeps what a composer holds besides its text, so that a reload doesn't lose it. The text is kept as the draft. */
import { keepComposer, takeKeptComposers } from '@/sync/cache/keptComposers';
import { toOutboxMessages } from '@/sync/ops/messageQueue';
import type { ComposerContent } from '@/sync/submissions/composerContent';
import { composeOutboxMessage, type OutboxMessage, withImagesOnce } from '@/sync/submissions/outboxMessage';
import { parseJson } from '@/utils/json';
import type { ComposerHolder } from './composerHolder';

export function createContentKeeper(
  { sessionId, store }: ComposerHolder,
  { takeOver }: { takeOver(message: OutboxMessage): void },
) {
  let isKept = true;
  let waiting: Promise<void> | null = null;
  let restored: Promise<void> | null = null;

  /** Changes that come before the save begins are saved with it. */
  const save = (): Promise<void> => {
    isKept = false;
    waiting ??= keepComposer(sessionId, () => {
      waiting = null;
      const content = store.getState();
      return holdsMoreThanText(content)
        ? JSON.stringify(withImagesOnce({ ...messageWith(content), text: '' }))
        : null;
    }).then(() => {
      isKept = waiting === null;
    });
    return waiting;
  };
  store.subscribe((content, before) => {
    // A failure leaves `isKept` false.
    if (!isSameBesidesText(content, before)) save().catch(() => {});
  });

  return {
    /** Restores what earlier runs of the app have left, once. */
    restoreContent: (): Promise<void> => {
      restored ??= takeKeptComposers(sessionId, (text) => {
        toOutboxMessages({ messages: [parseJson(text)] }).forEach(takeOver);
        return save();
        // Where the store can't be opened, nothing was kept.
      }).catch(() => {});
      return restored;
    },
    /** False for what a reload would lose. */
    isContentKept: () => isKept,
  };
}

export function holdsMoreThanText({
  images,
  skills,
  attachments,
  goalMode,
  replyTo,
}: ComposerContent): boolean {
  return images.length + skills.length + attachments.length > 0 || goalMode || replyTo !== null;
}

/** The content in the form in which a composer takes a message back. */
export function messageWith({ images, skills, attachments, ...rest }: ComposerContent): OutboxMessage {
  return composeOutboxMessage({
    ...rest,
    id: 'composer',
    images: [...images],
    skills: [...skills],
    attachments: [...attachments],
  });
}

/** The progress of an upload is no change. */
function isSameBesidesText(one: ComposerContent, other: ComposerContent): boolean {
  return (
    one.images === other.images &&
    one.skills === other.skills &&
    one.replyTo === other.replyTo &&
    one.goalMode === other.goalMode &&
    one.goalBudget === other.goalBudget &&
    one.attachments.length === other.attachments.length &&
    one.attachments.every(({ id, transfer }, at) => {
      const before = other.attachments[at];
      return before?.id === id && before.transfer.state === transfer.state;
    })
  );
}
