/** Which vendor's mark stands for a model that has no picture of its own. The images are in `modelAvatarImages`. */

/** Words that give a vendor away in the id of a model. The first vendor that fits wins. */
const VENDOR_WORDS = {
  deepseek: ['deepseek'],
  kimi: ['kimi', 'moonshot'],
  zhipu: ['glm', 'zhipu', 'z-ai'],
  minimax: ['minimax'],
  qwen: ['qwen', 'bailian'],
  anthropic: ['anthropic', 'claude'],
  volcengine: ['volcengine', 'doubao'],
  gemini: ['gemini', 'google'],
  openai: ['openai', 'gpt'],
  stepfun: ['stepfun', 'step-'],
  nvidia: ['nvidia', 'nemotron'],
} as const satisfies Record<string, readonly string[]>;

export type ModelAvatarId = keyof typeof VENDOR_WORDS;

/** The vendors whose agents run models; "norvo" is the platform's own agent. */
const AGENT_AVATARS: ReadonlyMap<string, ModelAvatarId> = new Map([
  ['claude', 'anthropic'],
  ['codex', 'openai'],
  ['gemini', 'gemini'],
  ['norvo', 'minimax'],
]);

export function isModelAvatar(id: string): id is ModelAvatarId {
  return Object.hasOwn(VENDOR_WORDS, id);
}

const AVATAR_IDS = Object.keys(VENDOR_WORDS).filter(isModelAvatar);

export function getDefaultAvatarForModelId(modelId: string): ModelAvatarId | null {
  if (!modelId) return null;
  const name = modelId.replace(/^(proxy|router)-/, '').toLowerCase();
  return AVATAR_IDS.find((id) => VENDOR_WORDS[id].some((word) => name.includes(word))) ?? null;
}

export function getDefaultAvatarForModelOption(option: {
  modelId?: string | null;
  vendor?: string | null;
}): ModelAvatarId | null {
  return (
    getDefaultAvatarForModelId(option.modelId ?? '') ??
    AGENT_AVATARS.get(option.vendor?.toLowerCase() ?? '') ??
    null
  );
}
