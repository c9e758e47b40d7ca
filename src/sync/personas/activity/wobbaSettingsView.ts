/** What the settings of a persona show of its folder, and offer as its model's effort. */
import { EFFORT_LEVELS, type EffortLevel } from '../../models/effortLevels';
import type { LlmProfile } from '../../models/llmProfile';
import { shortenPath } from '../workspaces/locationLabels';

const WORKDIR_MAX_CHARS = 28;
const USUAL_HOME = /^(?:\/(?:Users|home)\/[^/]+|[A-Za-z]:\\Users\\[^\\]+)/;

export function compactWorkdirLabel(path: string, maxLength = WORKDIR_MAX_CHARS): string {
  return shortenPath(path.replace(/\/+$/, '').replace(USUAL_HOME, '~'), maxLength);
}

/** Empty for a model whose effort can't be chosen. */
export function wobbaEffortLevels(
  model: Pick<LlmProfile, 'supportedReasoningEfforts'> | null | undefined,
): readonly EffortLevel[] {
  const levels = (model?.supportedReasoningEfforts ?? []).flatMap(
    (name) => EFFORT_LEVELS.find(({ value }) => value === name && value !== 'default')?.value ?? [],
  );
  return levels.length > 0 ? ['default', ...levels] : [];
}

/** A persona that gets another model keeps its effort if the new model knows it. */
export function effortForModel(effort: EffortLevel, levels: readonly EffortLevel[]): EffortLevel {
  return levels.includes(effort) ? effort : 'default';
}
