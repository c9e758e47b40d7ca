/** The name that a new conversation carries, in whatever language the app speaks, until it gets a title. */
export const UNTITLED_CHAT_SENTINEL = '新对话';

export function isUntitledChatSentinel(name: string | null | undefined): boolean {
  return name?.trim() === UNTITLED_CHAT_SENTINEL;
}
