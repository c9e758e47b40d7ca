/** The machine's skills. The user's own are folders with a SKILL.md, which the user can edit at any time. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { OperationError, type RecordStore } from '../contract';
import type { HostPlugins } from './hostPlugins';
import { HAIKU, HUB_SKILLS, type HubSkill } from './hubSkills';

/**
 * The open record part allows extra fields such as version, path or essential, which only some
 * sources have.
 */
export type Skill = {
  id: string;
  name: string;
  description: string;
  source: 'user' | 'builtin' | 'plugin' | 'enterprise';
  enabled: boolean;
  instructions: string;
} & Record<string, unknown>;

/** The data that the machine stores about a skill, beside its files. */
type Kept = {
  /**
   * Missing means enabled.
   */
  enabled?: boolean;
  /** The version that came from the marketplace. */
  installed?: { version: string; digest: string };
};

type SyncState = { lastSuccessAt?: number; lastOutcome?: string };

/**
 * Followed by the skill id. Built-in skills have an entry too once they have been switched.
 */
const KEPT_KEY = 'machine/skill/';
const SYNC_KEY = 'machine/enterprise-skills';
const FILE = 'SKILL.md';
const BACKUP = '.backup';
/**
 * Captures the lines between the two dashed lines, then everything after the blank lines. In a
 * file that starts with "---", "name: Snails", "---", the first group is "name: Snails".
 */
const FRONT_MATTER = /^---\n([\s\S]*?)\n---\n+([\s\S]*)$/;

const BUILT_IN: readonly Skill[] = [
  {
    id: 'review',
    name: 'Code review',
    description: 'Looks for mistakes before it looks for style',
    source: 'builtin',
    enabled: true,
    instructions: 'Name every mistake first, with its file and line. Speak of style only after that.',
  },
  {
    id: 'files',
    name: 'Files',
    description: 'Reads and writes the files of a project',
    source: 'builtin',
    enabled: true,
    essential: true,
    hasScripts: true,
    instructions: 'Read a file before you change it.',
  },
];

/**
 * Their enabled value here is replaced in list by that of the plugin named in pluginId.
 */
const OF_PLUGINS: readonly Skill[] = [
  {
    id: 'lend-and-borrow',
    name: 'Lend and borrow',
    description: 'Knows which neighbour has which tool',
    source: 'plugin',
    pluginId: 'neighbours',
    enabled: true,
    instructions: 'Ask the nearest neighbour first.',
  },
];

const OF_ORGANISATION: Skill = {
  id: 'house-rules',
  name: 'House rules',
  description: 'How this organization writes to its customers',
  source: 'enterprise',
  enabled: true,
  version: '4.2.0',
  instructions: 'Greet by name. Promise no dates.',
};

/**
 * Combines skills from four sources into one list. The user's own are read from disk at each call,
 * and the store adds only whether they are enabled and what was installed. The digest taken at
 * installation shows later whether the file was edited.
 */
export class Skills {
  readonly #root: string;

  constructor(
    private readonly store: RecordStore,
    private readonly plugins: HostPlugins,
    private readonly now: () => number,
    toolHomeDir: string,
  ) {
    this.#root = join(toolHomeDir, 'skills');
    // The first skill is written only together with the folder, so it doesn't return after the
    // user has deleted it.
    if (existsSync(this.#root)) return;
    mkdirSync(this.#root, { recursive: true });
    this.#write(HAIKU);
  }

  list() {
    const { skills: own, loadErrors } = this.#readOwn();
    // A folder with the id of a built-in skill takes its place. Folders that failed to load aren't
    // in this set, so they hide nothing.
    const ownIds = new Set(own.map(({ id }) => id));
    const ofPlugins = OF_PLUGINS.map((skill) => ({
      ...skill,
      enabled: this.plugins.find(`${skill.pluginId}`).enabled,
    }));
    const builtIn = BUILT_IN.filter(({ id }) => !ownIds.has(id)).map((skill) => ({
      ...skill,
      enabled: this.#kept(skill.id).enabled ?? true,
    }));
    // The organization's skill appears after the first sync that succeeded.
    const handedOut = this.#sync().lastSuccessAt ? [OF_ORGANISATION] : [];
    // The user's own come first, so find prefers them when a plugin's skill has the same id.
    const skills: Skill[] = [...own, ...builtIn, ...ofPlugins, ...handedOut];
    return { skills, loadErrors, userRoot: this.#root, enterprise: this.enterpriseStatus() };
  }

  find(id: string): Skill {
    const skill = this.list().skills.find((other) => other.id === id);
    if (!skill) throw new OperationError('skill not found');
    return skill;
  }

  setEnabled(id: string, enabled: boolean): void {
    const { essential, source } = this.find(id);
    // Plugin skills follow their plugin, and enterprise and essential ones stay as they are given.
    if (essential || source === 'plugin' || source === 'enterprise') {
      throw new OperationError('This skill cannot be switched by itself.');
    }
    this.#keep(id, { enabled });
  }

  delete(id: string): void {
    if (this.find(id).source !== 'user') throw new OperationError('Only your own skills can be deleted.');
    // The folder is moved, not erased. If it overrode a built-in skill, that one is listed again.
    this.#backUp(id);
  }

  /** An entry of the marketplace, with the state of the skill on this machine. */
  withState({ instructions: _, downloads, ...entry }: HubSkill) {
    // The file is checked first: a folder that the user removed by hand leaves its entry in the
    // store, which would otherwise still count as installed.
    const { installed } = this.#has(entry.slug) ? this.#kept(entry.slug) : {};
    return {
      ...entry,
      stats: { downloads },
      installed: installed !== undefined,
      updateAvailable: installed !== undefined && installed.version !== entry.version,
    };
  }

  /**
   * Serves for both the first installation and updates. With isReplaced, the two checks for the
   * user's own work are skipped, but the old folder is still backed up.
   */
  install(slug: string, isReplaced: boolean): void {
    const entry = HUB_SKILLS.find((other) => other.slug === slug);
    if (!entry) throw new OperationError(`The marketplace has no ${slug}.`);
    if (this.#has(slug)) {
      const { installed } = this.#kept(slug);
      // A file without an installed version didn't come from the marketplace, so it is the user's
      // own.
      if (!isReplaced && !installed) throw new OperationError(`There is a different skill named ${slug}.`);
      // Compares the file as it is now with the digest from its installation. A single changed
      // character is enough to refuse.
      if (!isReplaced && installed?.digest !== this.#digest(slug)) {
        throw new OperationError(`${entry.name} was modified locally.`);
      }
      // Moves the old folder away, so the new version starts in an empty one.
      this.#backUp(slug);
    }
    this.#write(entry);
  }

  enterpriseStatus() {
    return { publicKeyBaked: true, publicKeyId: 'garden-2030', state: this.#sync() };
  }

  syncEnterprise(): void {
    // Records a success with the present time, which is what makes list include the organization's
    // skill.
    this.store.set(SYNC_KEY, { lastSuccessAt: this.now(), lastOutcome: 'ok' } satisfies SyncState);
  }

  /** Simulates manual changes by the user: one skill is edited, and a new one is incomplete. */
  disturb(): void {
    // Brings the skill back if it was deleted, so that there is a file to edit.
    if (!this.#has(HAIKU.slug)) this.#write(HAIKU);
    const file = this.#file(HAIKU.slug);
    // Bypasses #write, so the stored digest stays the old one and the skill counts as modified.
    writeFileSync(file, `${readFileSync(file, 'utf8')}\nRhyme, too.\n`);
    mkdirSync(join(this.#root, 'half-written'), { recursive: true });
    // Without a front matter, this lands among the load errors instead of the skills.
    writeFileSync(this.#file('half-written'), 'Count the snails.\n');
  }

  #readOwn() {
    const skills: Skill[] = [];
    const loadErrors: { name: string; dir: string; error: string }[] = [];
    // Backups lie in the same root and must not show up as skills. Sorting gives a stable order
    // whatever the file system returns.
    const folders = readdirSync(this.#root, { withFileTypes: true })
      .filter((entry) => entry.isDirectory() && entry.name !== BACKUP)
      .map(({ name }) => name)
      .sort();
    for (const id of folders) {
      const path = join(this.#root, id);
      // A folder without a SKILL.md is read as empty text, which fails the pattern and is reported
      // like a malformed file.
      const text = this.#has(id) ? readFileSync(this.#file(id), 'utf8') : '';
      const [, head, instructions = ''] = FRONT_MATTER.exec(text) ?? [];
      if (head === undefined) {
        loadErrors.push({ name: id, dir: path, error: `${FILE} does not begin with a front matter.` });
        continue;
      }
      // Splits each line at its first colon only: "description: Note: short" gives the value
      // "Note: short". If a name occurs twice, the later line wins.
      const fields = new Map(
        head.split('\n').map((line): [string, string] => {
          const [name = '', ...value] = line.split(':');
          return [name.trim(), value.join(':').trim()];
        }),
      );
      const { enabled = true, installed } = this.#kept(id);
      // An empty or missing name falls back to the folder name. The field modifiedLocally can be
      // true only for skills from the marketplace, as others have no digest to compare with.
      skills.push({
        id,
        name: fields.get('name') || id,
        description: fields.get('description') ?? '',
        version: fields.get('version'),
        source: 'user',
        enabled,
        path,
        instructions: instructions.trim(),
        overridesBuiltin: BUILT_IN.some((other) => other.id === id),
        modifiedLocally: installed !== undefined && installed.digest !== this.#digest(id),
      });
    }
    return { skills, loadErrors };
  }

  #write({ slug, name, description, version, instructions }: HubSkill): void {
    mkdirSync(join(this.#root, slug), { recursive: true });
    const head = `name: ${name}\ndescription: ${description}\nversion: ${version}`;
    writeFileSync(this.#file(slug), `---\n${head}\n---\n\n${instructions}\n`);
    // The digest is read back from the file, so this must follow the write. A change of the format
    // above doesn't affect skills installed earlier, whose digests belong to their own files.
    this.#keep(slug, { installed: { version, digest: this.#digest(slug) } });
  }

  #backUp(id: string): void {
    mkdirSync(join(this.#root, BACKUP), { recursive: true });
    // The same skill may be backed up twice within a millisecond.
    const name = `${id}-${this.now()}`;
    let target = join(this.#root, BACKUP, name);
    // At time 1 the backups of haiku are named haiku-1, haiku-1-2, haiku-1-3 and so on, so none is
    // overwritten.
    for (let copy = 2; existsSync(target); copy++) target = join(this.#root, BACKUP, `${name}-${copy}`);
    renameSync(join(this.#root, id), target);
    // The stored data belonged to the moved folder. Left behind, its digest would be compared with
    // a later skill of the same id.
    this.store.delete(KEPT_KEY + id);
  }

  #file(id: string): string {
    return join(this.#root, id, FILE);
  }

  /**
   * Asks for the SKILL.md, so an empty folder doesn't count as a skill.
   */
  #has(id: string): boolean {
    return existsSync(this.#file(id));
  }

  /**
   * Covers the SKILL.md alone. Changes to other files in the folder go unnoticed. Throws if the
   * file is missing, so callers check that it exists or have just written it.
   */
  #digest(id: string): string {
    return createHash('sha256')
      .update(readFileSync(this.#file(id)))
      .digest('hex');
  }

  #kept(id: string): Kept {
    return this.store.get<Kept>(KEPT_KEY + id) ?? {};
  }

  /**
   * Merges into the stored entry, so switching a skill on or off doesn't lose its installed
   * version.
   */
  #keep(id: string, change: Kept): void {
    this.store.set(KEPT_KEY + id, { ...this.#kept(id), ...change });
  }

  #sync(): SyncState {
    return this.store.get<SyncState>(SYNC_KEY) ?? {};
  }
}
