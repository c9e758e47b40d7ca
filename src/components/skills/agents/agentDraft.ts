/** The fields of the dialog for a new agent, where the id follows the name. */
import type { AgentDefinitionInput } from '@/sync/ops/marketsAndAgents';

export const EMPTY_DRAFT: AgentDefinitionInput = { id: '', name: '', description: '', scope: 'workspace' };

/** The id follows the name until the user writes one. */
export function withName(draft: AgentDefinitionInput, name: string): AgentDefinitionInput {
  const followsName = draft.id === '' || draft.id === slugify(draft.name);
  return { ...draft, name, id: followsName ? slugify(name) : draft.id };
}

/** The definition as it is sent, or null while something is missing. */
export function finishedDraft({ id, name, description, scope }: AgentDefinitionInput) {
  const definition = { id: id.trim(), name: name.trim(), description: description.trim(), scope };
  return definition.id && definition.name ? definition : null;
}

/** Chinese characters are kept. */
function slugify(name: string): string {
  return name
    .toLowerCase()
    .replace(/[^a-z0-9\u4e00-\u9fa5]+/g, '-')
    .replace(/^-|-$/g, '');
}
