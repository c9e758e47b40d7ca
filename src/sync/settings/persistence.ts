/**
 * The app's small records between runs: one load and one save for each. All are synchronous and never
 * fail, since the loads run while modules load, so that the first frame has its theme, language and settings.
 */
import { z } from 'zod';
import { defaultKeyValueStore, onChangeElsewhere } from '@/platform/keyValueStore';
import { readTabMemory, writeTabMemory } from '@/platform/tabMemory';
import { isJsonObject } from '@/utils/json';
import { optionalNumber, optionalText } from '@/utils/lenient';
import { isReadableSettings, type Settings, settingsChangeParse, settingsParse } from './accountSettings';
import { type LocalProxyUsage, localProxyUsageParse } from './localProxyUsage';
import { type LocalSettings, localSettingsParse } from './localSettings';
import {
  deletePersisted,
  type PersistedKey,
  persistedKeys,
  readPersisted,
  writePersisted,
} from './persistedValues';
import { type Profile, profileParse } from './profile';
import { clearWindowRecords } from './windowRecords';

const ANNOUNCED_SECRET_PROMPTS_MAX = 200;
const CHOSEN_MACHINE = 'norvo-chosen-machine';

const CachedThreadProjectSchema = z.object({
  machineId: z.string(),
  workdir: z.string(),
  createdAt: z.number(),
  updatedAt: z.number(),
  manualOrder: z.number().optional(),
});

/** A project folder that the user opened on a machine. */
export type CachedThreadProject = z.infer<typeof CachedThreadProjectSchema>;

/** The version is the server's; null when no readable record of any version is stored. */
export function loadSettings(): { settings: Settings; version: number | null } {
  const stored = readPersisted('settings');
  const { settings, version } = isJsonObject(stored) ? stored : {};
  return {
    settings: settingsParse(settings),
    // Defaults that stand in for an unreadable record must not pass as the server's version of it: the app
    // would refuse the server's good record and send the defaults to all devices with the next change.
    version: typeof version === 'number' && isReadableSettings(settings) ? version : null,
  };
}

export function saveSettings(settings: Settings, version: number): void {
  writePersisted('settings', { settings, version });
}

export function loadPendingSettings(): Partial<Settings> {
  return settingsChangeParse(readPersisted('pending-settings'));
}

export function savePendingSettings(change: Partial<Settings>): void {
  writePersisted('pending-settings', change);
}

export function loadLocalSettings(): LocalSettings {
  return localSettingsParse(readPersisted('local-settings'));
}

export function saveLocalSettings(localSettings: LocalSettings): void {
  writePersisted('local-settings', localSettings);
}

/** The same for a new window, or for one that was reloaded: it keeps the machine that it showed. */
export function loadWindowSettings(): LocalSettings {
  const stored = loadLocalSettings();
  const selectedMachineIdFilter = readTabMemory(CHOSEN_MACHINE) ?? stored.selectedMachineIdFilter;
  keepChosenMachine(selectedMachineIdFilter);
  return { ...stored, selectedMachineIdFilter };
}

/** For the next load of this window. The stored settings hold the last choice made in any window. */
export function keepChosenMachine(machineId: string | null): void {
  writeTabMemory(CHOSEN_MACHINE, machineId);
}

/** Calls the listener when another window writes the settings. */
export function watchLocalSettings(listener: () => void): void {
  onChangeElsewhere('default', 'local-settings', listener);
}

export function loadThemePreference(): LocalSettings['themePreference'] {
  return loadLocalSettings().themePreference;
}

export function loadCustomThemeSpecJson(): string | null {
  return loadLocalSettings().customThemeSpec;
}

export function loadProfile(): Profile {
  return profileParse(readPersisted('profile'));
}

export function saveProfile(profile: Profile): void {
  writePersisted('profile', profile);
}

export function loadLocalProxyUsage(): LocalProxyUsage {
  return localProxyUsageParse(readPersisted('local-proxy-usage'));
}

export function saveLocalProxyUsage(usage: LocalProxyUsage): void {
  writePersisted('local-proxy-usage', usage);
}

export function loadSessionDrafts(): Record<string, string> {
  return loadSessionMap('session-drafts', isText);
}

export function saveSessionDrafts(drafts: Record<string, string>): void {
  writePersisted('session-drafts', drafts);
}

/** Calls the listener when another window writes the drafts. */
export function watchSessionDrafts(listener: (drafts: Record<string, string>) => void): void {
  onChangeElsewhere('default', 'session-drafts', () => listener(loadSessionDrafts()));
}

/** What each conversation's composer is answering. */
export function loadAnswering<T>(isTarget: (stored: unknown) => stored is T): Record<string, T> {
  return loadSessionMap('answering', isTarget);
}

/** Writes only the conversation that has changed: other tabs answer in others meanwhile. The same holds for begun answers. */
export function saveAnswering(sessionId: string, target: unknown): void {
  writePersisted('answering', { ...loadAnswering(isJsonObject), [sessionId]: target });
}

const BegunAnswersSchema = z.record(
  z.string(),
  z.record(
    z.string(),
    z.object({
      selected: z.array(z.string()),
      other: z.string(),
      otherOpen: z.boolean().default(false),
      note: z.string().default(''),
    }),
  ),
);
/** Those of settled requests are not removed. */
const BEGUN_ANSWERS_MAX = 20;

/** The answers that the user has begun to give on a kind of form, by the id of the request and then of its question. */
export function loadBegunAnswers(form: 'inline' | 'page') {
  const { data = {} } = BegunAnswersSchema.safeParse(readPersisted(`begun-answers/${form}`));
  return new Map(Object.entries(data).map(([id, drafts]) => [id, new Map(Object.entries(drafts))]));
}

export function saveBegunAnswers(
  form: 'inline' | 'page',
  id: string,
  drafts?: ReadonlyMap<string, unknown>,
): void {
  writeAnswer(`begun-answers/${form}`, id, drafts && Object.fromEntries(drafts));
}

function writeAnswer(key: PersistedKey, id: string, answer?: object): void {
  const { [id]: _before, ...others } = loadSessionMap(key, isJsonObject);
  const answers = Object.entries(answer ? { ...others, [id]: answer } : others);
  writePersisted(key, Object.fromEntries(answers.slice(-BEGUN_ANSWERS_MAX)));
}

const CallAnswerSchema = z.object({
  /** For the index of each question, the indexes of its chosen options. */
  choices: z.array(z.tuple([z.number(), z.array(z.number()).readonly()])),
  isSent: z.boolean(),
});

type CallAnswer = z.infer<typeof CallAnswerSchema>;

/** The answers to the questions that agents ask within a call, by the id of the request. */
export function loadCallAnswers(): Record<string, CallAnswer> {
  const isAnswer = (stored: unknown): stored is CallAnswer => CallAnswerSchema.safeParse(stored).success;
  return loadSessionMap('begun-answers/call', isAnswer);
}

export function saveCallAnswer(requestId: string, answer: CallAnswer): void {
  writeAnswer('begun-answers/call', requestId, answer);
}

const UnsentTextSchema = z.object({
  sessionId: z.string(),
  id: z.string(),
  /** The words of a reply, and what earlier versions have kept of a message. */
  text: z.string().default(''),
  keptAt: z.number().default(0),
  /** The window that shows the message. */
  windowId: z.string().optional(),
  /** Set for an answer to a persona's notification, which goes to the server by itself. */
  reply: z.object({ wobbaId: z.string(), machineId: z.string().optional() }).optional(),
  /** The message itself. Its images are kept apart. */
  message: z.record(z.string(), z.unknown()).optional(),
  /** It isn't sent by itself. */
  hasFailed: z.boolean().optional(),
  hasImages: z.boolean().optional(),
  /** The conversation's machine. */
  machineId: z.string().optional(),
});

export type UnsentText = z.infer<typeof UnsentTextSchema>;

/**
 * Each has a key of its own. In a common record the tabs of a browser would undo each other's changes, even under a lock:
 * what one tab writes reaches the others' copies of the storage only some time later.
 */
const unsentTextKey = ({ sessionId, id }: Pick<UnsentText, 'sessionId' | 'id'>) =>
  `unsent-text/${sessionId}/${id}` as const;

/** The texts come in the order in which they were kept. */
export function loadUnsentTexts(): UnsentText[] {
  splitEarlierList();
  return persistedKeys('unsent-text/')
    .flatMap((key) => UnsentTextSchema.safeParse(readPersisted(key)).data ?? [])
    .sort((a, b) => a.keptAt - b.keptAt);
}

export function saveUnsentText(unsent: z.input<typeof UnsentTextSchema>): void {
  writePersisted(unsentTextKey(unsent), unsent);
}

export function deleteUnsentText(unsent: Pick<UnsentText, 'sessionId' | 'id'>): void {
  deletePersisted(unsentTextKey(unsent));
}

/** What the session's machine had in its queue when the device last heard of it. */
export function loadQueuedMessages(sessionId: string): unknown {
  return readPersisted(`queued-messages/${sessionId}`);
}

export function saveQueuedMessages(sessionId: string, messages: readonly unknown[]): void {
  const isSaved = messages.length > 0 && writePersisted(`queued-messages/${sessionId}`, messages);
  // A full store would otherwise keep an older queue.
  if (!isSaved) deletePersisted(`queued-messages/${sessionId}`);
}

/** The changed text of a sent message, until it is sent again. Each has a key of its own, like the unsent texts. */
export function loadMessageEdit(sessionId: string, messageId: string): string | undefined {
  const text = readPersisted(`message-edit/${sessionId}/${messageId}`);
  return isText(text) ? text : undefined;
}

export function saveMessageEdit(sessionId: string, messageId: string, text: string | undefined): void {
  const key = `message-edit/${sessionId}/${messageId}` as const;
  if (text === undefined) deletePersisted(key);
  else writePersisted(key, text);
}

export function deleteMessageEdits(sessionId: string): void {
  for (const key of persistedKeys(`message-edit/${sessionId}/`)) deletePersisted(key);
}

/** Changes to todos that the server doesn't have yet. Each has a key of its own, for the same reason as unsent texts. */
export function loadTodoEdits(): unknown[] {
  return persistedKeys('todo-edit/').map(readPersisted);
}

export function saveTodoEdit(id: string, edit: unknown): void {
  writePersisted(`todo-edit/${id}`, edit);
}

export function deleteTodoEdit(id: string): void {
  deletePersisted(`todo-edit/${id}`);
}

const OpenHostedChangeSchema = z.object({
  startedAt: z.number(),
  /** What the change makes greater, such as the size of a disk, as it was before. */
  before: optionalNumber,
  /** The name and the price of a machine that was ordered. */
  sitePrefix: optionalText,
  amountYuan: optionalNumber,
});

/** A change to a hosted machine whose outcome isn't known. */
export type OpenHostedChange = z.infer<typeof OpenHostedChangeSchema>;

/** Each has a key of its own, since other tabs may write theirs at the same time. `subject` names what is changed. */
export function loadOpenHostedChange(subject: string): OpenHostedChange | undefined {
  return OpenHostedChangeSchema.safeParse(readPersisted(`open-hosted-change/${subject}`)).data;
}

export function saveOpenHostedChange(subject: string, change: OpenHostedChange): void {
  writePersisted(`open-hosted-change/${subject}`, change);
}

export function deleteOpenHostedChange(subject: string): void {
  deletePersisted(`open-hosted-change/${subject}`);
}

export function loadSessionPermissionModes(): Record<string, string> {
  return loadSessionMap('session-permission-modes', isText);
}

export function saveSessionPermissionModes(modes: Record<string, string>): void {
  writePersisted('session-permission-modes', modes);
}

export function loadSessionRuntimeEfforts(): Record<string, string> {
  return loadSessionMap('session-runtime-efforts', isText);
}

export function saveSessionRuntimeEfforts(efforts: Record<string, string>): void {
  writePersisted('session-runtime-efforts', efforts);
}

export function loadSessionFastModes(): Record<string, boolean> {
  return loadSessionMap('session-fast-modes', isBoolean);
}

export function saveSessionFastModes(fastModes: Record<string, boolean>): void {
  writePersisted('session-fast-modes', fastModes);
}

export function loadSessionSandboxPolicies(): Record<string, string> {
  return loadSessionMap('session-sandbox-policies', isText);
}

export function saveSessionSandboxPolicies(policies: Record<string, string>): void {
  writePersisted('session-sandbox-policies', policies);
}

export function loadCachedThreadProjects(): CachedThreadProject[] {
  return loadList('cached-thread-projects', isThreadProject);
}

export function saveCachedThreadProjects(projects: readonly CachedThreadProject[]): void {
  writePersisted('cached-thread-projects', projects);
}

export function loadAnnouncedSecretPrompts(): string[] {
  return loadList('secret-prompt-announced-v1', isText);
}

export function saveAnnouncedSecretPrompts(ids: readonly string[]): void {
  writePersisted('secret-prompt-announced-v1', ids.slice(-ANNOUNCED_SECRET_PROMPTS_MAX));
}

/** Forgets every record at sign-out. */
export function clearPersistence(): void {
  defaultKeyValueStore.clearAll();
  clearWindowRecords();
  keepChosenMachine(null);
}

/** Earlier versions kept all unsent texts in one list. A full store may have room for the records of only some. */
function splitEarlierList(): void {
  const earlier = loadList('unsent-texts', isJsonObject);
  if (earlier.length === 0) return;
  const left = earlier.filter((entry, keptAt) => {
    const { data: unsent } = UnsentTextSchema.safeParse({ ...entry, keptAt });
    return unsent && !writePersisted(unsentTextKey(unsent), unsent);
  });
  if (left.length === 0) deletePersisted('unsent-texts');
  else if (left.length < earlier.length) writePersisted('unsent-texts', left);
}

function loadSessionMap<T>(key: PersistedKey, isEntry: (value: unknown) => value is T): Record<string, T> {
  const stored = readPersisted(key);
  if (!isJsonObject(stored)) return {};
  return Object.fromEntries(
    Object.entries(stored).flatMap(([id, value]) => (isEntry(value) ? [[id, value] as const] : [])),
  );
}

function loadList<T>(key: PersistedKey, isEntry: (value: unknown) => value is T): T[] {
  const stored = readPersisted(key);
  return Array.isArray(stored) ? stored.filter(isEntry) : [];
}

function isText(value: unknown): value is string {
  return typeof value === 'string';
}

function isBoolean(value: unknown): value is boolean {
  return typeof value === 'boolean';
}

function isThreadProject(value: unknown): value is CachedThreadProject {
  return CachedThreadProjectSchema.safeParse(value).success;
}
