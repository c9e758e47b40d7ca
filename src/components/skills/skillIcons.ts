/** The icon and the colour by which a skill is known, on the machine and in the marketplace. */
import type { IconName } from '@/components/ui/icons/Icon';

export type SkillIcon = { icon: IconName; color: string };

/** Looked up by a word within the id. The first match counts. */
const SKILL_ICON_RULES: readonly (readonly [word: string, icon: IconName, color: string])[] = [
  ['shell', 'terminal-outline', '#4ECDC4'],
  ['file', 'document-outline', '#45B7D1'],
  ['edit', 'create-outline', '#F7DC6F'],
  ['read', 'reader-outline', '#82E0AA'],
  ['websearch', 'globe-outline', '#85C1E9'],
  ['memory', 'library-outline', '#DDA0DD'],
  ['image', 'image-outline', '#F0B27A'],
  ['pdf', 'document-text-outline', '#FF6B6B'],
  ['docx', 'document-text-outline', '#5DADE2'],
  ['code', 'code-slash-outline', '#96CEB4'],
  ['social', 'share-social-outline', '#BB8FCE'],
  ['pptx', 'easel-outline', '#F1948A'],
  ['xlsx', 'grid-outline', '#82E0AA'],
  ['frontend', 'color-palette-outline', '#45B7D1'],
  ['remotion', 'videocam-outline', '#FF6B6B'],
  ['installer', 'download-outline', '#F7DC6F'],
  ['creator', 'hammer-outline', '#F0B27A'],
  ['compress', 'resize-outline', '#96CEB4'],
  ['search', 'search-outline', '#85C1E9'],
  ['scout', 'compass-outline', '#BB8FCE'],
  ['wechat', 'chatbubbles-outline', '#07C160'],
  ['claude', 'sparkles-outline', '#AED6F1'],
  ['flow', 'git-branch-outline', '#FFEAA7'],
  ['aspnet', 'server-outline', '#BB8FCE'],
  ['chatgpt', 'chatbox-outline', '#74AA9C'],
];

const SKILL_ICON_PALETTE = [
  '#FF6B6B',
  '#4ECDC4',
  '#45B7D1',
  '#96CEB4',
  '#FFEAA7',
  '#DDA0DD',
  '#98D8C8',
  '#F7DC6F',
  '#BB8FCE',
  '#85C1E9',
  '#F0B27A',
  '#82E0AA',
  '#F1948A',
  '#AED6F1',
  '#A3E4D7',
  '#FAD7A0',
] as const;

/** Takes the id of a skill, or the slug of an entry in the marketplace. */
export function getSkillIcon(id: string): SkillIcon {
  const words = id.toLowerCase();
  const rule = SKILL_ICON_RULES.find(([word]) => words.includes(word));
  if (rule) return { icon: rule[1], color: rule[2] };
  const index = Math.abs(hashOf(words)) % SKILL_ICON_PALETTE.length;
  return { icon: 'flash-outline', color: SKILL_ICON_PALETTE[index] ?? SKILL_ICON_PALETTE[0] };
}

function hashOf(text: string): number {
  let hash = 0;
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) | 0;
  return hash;
}
