/** The agents to which others may delegate work. Some came with the machine; the user's own are files. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { OperationError } from '../contract';

type Scope = 'workspace' | 'global';

/**
 * Each definition outside the built-in ones is stored whole as one JSON file, so a renamed or
 * added field also concerns the files already on disk: they are parsed as they are, without a
 * check or defaults for what they lack.
 */
export type AgentDefinition = {
  id: string;
  name: string;
  description: string;
  source: Scope | 'builtin';
  model: string;
  version?: string;
  agent_type?: string;
  allowed_tools: string[];
  excluded_tools: string[];
  tools: string[];
  skills: string[];
  instructions: string;
};

export type NewDefinition = Pick<AgentDefinition, 'id' | 'name' | 'description'> & { scope: Scope };

/**
 * Spread this first, so that the fields named after it win. The spread copies only the top level,
 * so definitions that keep the empty arrays share them with each other: replace such an array, and
 * don't push to it.
 */
const PLAIN = {
  description: '',
  model: '',
  allowed_tools: [],
  excluded_tools: [],
  tools: [],
  skills: [],
  instructions: '',
};

/**
 * These live in the code alone. No method writes them to the disk, which is why `delete` has no
 * file to remove for them.
 */
const BUILT_IN: AgentDefinition[] = [
  {
    ...PLAIN,
    id: 'explorer',
    name: 'Explorer',
    description: 'Finds its way through unknown code',
    source: 'builtin',
    version: '1.2.0',
    agent_type: 'explore',
    excluded_tools: ['write_file', 'edit_file'],
    instructions: 'Look, and change nothing.\n\nName the files that matter, and say in a sentence why.',
  },
];

/** Works in the project of the computer on the desk. */
export const GARDENER: AgentDefinition = {
  ...PLAIN,
  id: 'gardener',
  name: 'Gardener',
  description: 'Knows the beds of this project and what grows in them',
  source: 'workspace',
  model: 'stand-in',
  allowed_tools: ['read_file', 'edit_file', 'search'],
  tools: ['weather_forecast'],
  skills: ['haiku', 'review'],
  instructions: 'Read `data/plants.csv` before you answer. Water in the morning.',
};

/** An id becomes a file name, so it may contain nothing that has a meaning in a path. */
const ID = /^[\p{L}\p{N}][\p{L}\p{N}-]*$/u;

export class AgentDefinitions {
  readonly #folder: string;

  constructor(
    toolHomeDir: string,
    /** The project whose agents are meant when a call names no folder. */
    private readonly project: string,
    first: AgentDefinition[] = [],
  ) {
    this.#folder = join(toolHomeDir, 'agents');
    // The folder itself is the sign that the first agents have been written. At a later start they
    // are skipped, so one that was deleted doesn't come back, and a change to `first` doesn't
    // reach a folder that exists.
    if (existsSync(this.#folder)) return;
    mkdirSync(this.#folder, { recursive: true });
    for (const definition of first) this.#write(definition);
  }

  /**
   * Reads the files anew at each call, so nothing has to be kept in step with the disk. The order
   * is workspace, global, built-in, and by file name within the first two.
   */
  list(workdir = this.project): AgentDefinition[] {
    return [...this.#read('workspace', workdir), ...this.#read('global'), ...BUILT_IN];
  }

  /**
   * The id is tested before a path is built from it: `plant-care` passes, while `../x`, `a.b`,
   * `-a` and the empty string are refused. It must also be new among the project's, the global and
   * the built-in agents, because `#write` replaces a file of the same name without asking.
   */
  create({ scope, ...words }: NewDefinition): void {
    if (!ID.test(words.id)) throw new OperationError(`"${words.id}" can't be an id.`);
    if (this.list().some(({ id }) => id === words.id)) {
      throw new OperationError(`There is an agent "${words.id}" already.`);
    }
    this.#write({ ...PLAIN, ...words, source: scope });
  }

  delete(agentId: string): void {
    // The stored `source` decides the folder below, so it has to agree with the place where the
    // file lies.
    const definition = this.list().find(({ id }) => id === agentId);
    if (!definition) throw new OperationError('agent not found');
    if (definition.source === 'builtin') throw new OperationError('Built-in agents stay.');
    rmSync(join(this.#folderOf(definition.source), `${agentId}.json`));
  }

  /**
   * The hash of a path is 64 hex digits whatever its length, and so can't collide with the folder
   * `global`. It is taken from the exact text: the same project spelled with a slash at the end
   * gets another folder.
   */
  #folderOf(scope: Scope, workdir = this.project): string {
    // A project's path may be too long for a file name.
    const name = scope === 'global' ? scope : createHash('sha256').update(workdir).digest('hex');
    return join(this.#folder, name);
  }

  #write(definition: AgentDefinition): void {
    const folder = this.#folderOf(definition.source === 'global' ? 'global' : 'workspace');
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, `${definition.id}.json`), `${JSON.stringify(definition, null, 2)}\n`);
  }

  #read(scope: Scope, workdir?: string): AgentDefinition[] {
    const folder = this.#folderOf(scope, workdir);
    // A project has no folder until its first agent is written, and that counts as an empty list.
    if (!existsSync(folder)) return [];
    return readdirSync(folder)
      .sort()
      .map((file) => JSON.parse(readFileSync(join(folder, file), 'utf8')));
  }
}
