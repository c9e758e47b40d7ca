/** The directory in which plain chats work, and which directories count as it. "~" is the home of the machine's user. */
import { buildVariant } from '@/config/buildVariant';
import { formatPathRelativeToHome } from './paths';

type MaybeText = string | null | undefined;

/** Each variant keeps its own files on the machine, and each developer's test profile too. */
export function chatWorkdirFor(hostRootSuffix: MaybeText, developerProfile: MaybeText): string {
  const suffix = nameOf(hostRootSuffix);
  const profile = nameOf(developerProfile);
  const root = ['~/.norvo', profile && 'dev', suffix].filter(Boolean).join('-');
  return [root, profile, 'chat'].filter(Boolean).join('/');
}

export function chatWorkdirForHostRootSuffix(suffix: MaybeText): string {
  return chatWorkdirFor(suffix, null);
}

export const CHAT_WORKDIR = chatWorkdirForHostRootSuffix(buildVariant.hostRootSuffix);

/** Chats of every build that may have run on the machine are listed as one group. */
const CHAT_GROUP_KEYS: ReadonlySet<string> = new Set(
  [
    CHAT_WORKDIR,
    chatWorkdirForHostRootSuffix(null),
    ...buildVariant.aliases.map(chatWorkdirForHostRootSuffix),
    '~',
  ].map((key) => key.toLowerCase()),
);

export function isChatGroupKey(key: MaybeText): boolean {
  return CHAT_GROUP_KEYS.has(key?.replaceAll('\\', '/').toLowerCase() ?? '');
}

/** One directory has one key, however its path is written. */
export function normalizeWorkdirKey(path: MaybeText, homeDir: MaybeText): string {
  const trimmed = withoutTrailingSeparators(path?.trim() ?? '');
  return trimmed && withoutTrailingSeparators(formatPathRelativeToHome(trimmed, homeDir));
}

function nameOf(text: MaybeText): string {
  return text?.trim().toLowerCase() ?? '';
}

function withoutTrailingSeparators(path: string): string {
  return path.replace(/[\\/]+$/, '');
}
