/** How each tool that agents are known to call is presented. Screens show any other tool under its bare name. */
import type { ZodType } from 'zod';
import { isMutableTool, type KnownToolName } from '@/sync/transcript/items/toolTraits';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { resolvePath } from '@/utils/paths';
import {
  browserCommandSubtitle,
  browserCommandTitle,
  computerUseSubtitle,
  computerUseTitle,
  phoneUseSubtitle,
  phoneUseTitle,
} from './deviceToolTitles';
import {
  ICON_COMPUTER,
  ICON_DISPATCH,
  ICON_EDIT,
  ICON_IMAGE,
  ICON_PHONE,
  ICON_QUESTION,
  ICON_READ,
  ICON_SCHEDULE,
  ICON_SEARCH,
  ICON_SKILL,
  ICON_TASK,
  ICON_TERMINAL,
  ICON_TODO,
  ICON_WEB,
  type ToolIcon,
} from './toolIcons';
import { inputOf, type ToolRule, type ToolRuleContext, textIn } from './toolRule';
import { toolInputSchemas, toolResultSchemas } from './toolSchemas';
import { stringifyToolCommand } from './toolText';
import { drawsOf, randomTip, TOOL_TIP_KEYS } from './toolTips';
import {
  editCountStatus,
  fetchDescription,
  memoryTitle,
  multiEditTitle,
  planDescription,
  readFileTitle,
  readLocationsTitle,
  runsTitle,
  scheduleSubtitle,
  skillTitle,
  terminalDescription,
  toolCallEditTitle,
  truncateForSubtitle,
} from './toolTitles';

export type { ToolRuleContext };

export type KnownToolEntry = {
  /** Defaults to the tool's name. */
  title?: string | ToolRule<string>;
  icon?: ToolIcon;
  extractSubtitle?: ToolRule<string | null>;
  /** A short text about the call, right after the title. */
  extractStatus?: ToolRule<string | null>;
  /** The call in one line, shown among the steps of a sub-agent in place of the title. */
  extractDescription?: ToolRule<string>;
  extractTip?: ToolRule<string | null>;
  /** The card has nothing to open. */
  minimal?: boolean | ToolRule<boolean>;
  /** No card is drawn. */
  hidden?: boolean;
  /** The tool's own view shows the answer of a failed call too. */
  hideDefaultError?: boolean;
  isMutable?: boolean;
  input?: ZodType;
  result?: ZodType;
};

const tipOf =
  (list: keyof typeof TOOL_TIP_KEYS): ToolRule<string | null> =>
  ({ tool }) =>
    randomTip(TOOL_TIP_KEYS[list], drawsOf(tool));

/** The first of the input's fields that holds a text. */
const firstText =
  (...fields: string[]): ToolRule<string | null> =>
  ({ tool }) => {
    const input = inputOf(tool);
    return truncateForSubtitle(fields.map((field) => input[field]).find(textIn));
  };

/** The file or folder that the call works on. */
const placeOf: ToolRule<string | null> = ({ tool, metadata }) => {
  const { file_path, filePath, notebook_path, path, locations } = inputOf(tool);
  const [location]: unknown[] = Array.isArray(locations) ? locations : [];
  const fields = [file_path, filePath, notebook_path, path, asJsonObject(location).path];
  const place = fields.map(textIn).find((text) => text !== null);
  return place ? resolvePath(place, metadata) : null;
};

/** The action comes first, as for all tools, and then the file. */
const onFile = (title: () => string): KnownToolEntry => ({
  title,
  icon: ICON_EDIT,
  extractStatus: placeOf,
  extractDescription: (context) => placeOf(context) ?? title(),
  extractTip: tipOf('edit'),
});

const shell: KnownToolEntry = {
  title: () => t('tools.names.terminal'),
  icon: ICON_TERMINAL,
  extractSubtitle: ({ tool }) => {
    const { command, cmd } = inputOf(tool);
    return truncateForSubtitle(stringifyToolCommand(command) ?? stringifyToolCommand(cmd));
  },
  extractDescription: terminalDescription,
  extractTip: tipOf('shell'),
  result: toolResultSchemas.Bash,
};

const edit: KnownToolEntry = {
  ...onFile(() => t('tools.names.editFile')),
  input: toolInputSchemas.Edit,
};

const multiEdit: KnownToolEntry = {
  title: () => t('tools.names.editFile'),
  icon: ICON_EDIT,
  extractStatus: editCountStatus,
  extractDescription: multiEditTitle,
  extractTip: tipOf('edit'),
  input: toolInputSchemas.MultiEdit,
};

const write: KnownToolEntry = {
  ...onFile(() => t('tools.names.writeFile')),
  input: toolInputSchemas.Write,
};

const read: KnownToolEntry = {
  title: () => t('tools.names.readFile'),
  icon: ICON_READ,
  extractStatus: placeOf,
  extractDescription: readFileTitle,
};

const searchContent: KnownToolEntry = {
  title: () => t('tools.names.searchContent'),
  icon: ICON_SEARCH,
  extractSubtitle: firstText('pattern', 'query'),
  extractDescription: (context) => {
    const pattern = firstText('pattern', 'query')(context);
    return pattern ? t('tools.desc.grepPattern', { pattern }) : t('tools.names.searchContent');
  },
  extractTip: tipOf('search'),
};

const searchFiles: KnownToolEntry = {
  title: () => t('tools.names.searchFiles'),
  icon: ICON_SEARCH,
  extractSubtitle: firstText('pattern'),
  extractDescription: (context) => {
    const pattern = firstText('pattern')(context);
    return pattern ? t('tools.desc.searchPattern', { pattern }) : t('tools.names.searchFiles');
  },
  extractTip: tipOf('search'),
};

const listFiles: KnownToolEntry = {
  title: () => t('tools.names.listFiles'),
  icon: ICON_SEARCH,
  extractStatus: placeOf,
};

const openPage: KnownToolEntry = {
  title: () => t('tools.names.fetchUrl'),
  icon: ICON_WEB,
  extractSubtitle: firstText('url'),
  extractDescription: fetchDescription,
  extractTip: tipOf('web'),
};

const searchWeb: KnownToolEntry = {
  title: () => t('tools.names.webSearch'),
  icon: ICON_WEB,
  extractSubtitle: firstText('query'),
  extractDescription: (context) => {
    const query = firstText('query')(context);
    return query ? t('tools.desc.webSearchQuery', { query }) : t('tools.names.webSearch');
  },
  extractTip: tipOf('web'),
};

const makeImage: KnownToolEntry = {
  title: () => t('tools.names.generateImage'),
  icon: ICON_IMAGE,
  extractSubtitle: firstText('prompt'),
  extractTip: tipOf('image'),
  hideDefaultError: true,
};

const describeImage: KnownToolEntry = {
  title: () => t('tools.names.describeImage'),
  icon: ICON_IMAGE,
  extractSubtitle: firstText('question', 'file_path'),
  hideDefaultError: true,
};

const plan: KnownToolEntry = {
  title: () => t('tools.names.updatePlan'),
  icon: ICON_TODO,
  extractDescription: planDescription,
  extractTip: tipOf('plan'),
  input: toolInputSchemas.TodoWrite,
  result: toolResultSchemas.TodoWrite,
};

const planProposal: KnownToolEntry = {
  title: () => t('tools.names.planProposal'),
  icon: ICON_TODO,
  extractTip: tipOf('plan'),
  input: toolInputSchemas.ExitPlanMode,
};

const task: KnownToolEntry = {
  title: ({ tool }) => textIn(inputOf(tool).description) ?? t('tools.names.task'),
  icon: ICON_TASK,
  minimal: ({ tool, messages }) => !messages?.length && !textIn(inputOf(tool).summary),
  input: toolInputSchemas.Task,
};

const schedule: KnownToolEntry = {
  title: () => t('tools.names.scheduleTask'),
  icon: ICON_SCHEDULE,
  extractSubtitle: ({ tool }) => scheduleSubtitle(tool),
  extractTip: tipOf('schedule'),
};

const toThread = (title: () => string): KnownToolEntry => ({
  title,
  icon: ICON_DISPATCH,
  extractSubtitle: firstText('title', 'name'),
  extractTip: tipOf('dispatch'),
});

const toUser = (title: () => string): KnownToolEntry => ({ title, icon: ICON_QUESTION });

const entries: Record<KnownToolName, KnownToolEntry> = {
  Bash: shell,
  bash: shell,
  shell,
  zsh: shell,
  exec_command: shell,
  runs: { title: runsTitle, icon: ICON_TERMINAL },

  Read: read,
  read: { ...read, extractDescription: readLocationsTitle },
  view: read,
  Edit: edit,
  // Some agents wrap the call in a record of their own.
  edit: {
    ...edit,
    title: (context) => (placeOf(context) ? t('tools.names.editFile') : toolCallEditTitle(context)),
  },
  'file-edit': edit,
  MultiEdit: multiEdit,
  multi_edit: multiEdit,
  apply_patch: { title: () => t('tools.names.applyChanges'), icon: ICON_EDIT, extractTip: tipOf('edit') },
  Write: write,
  write,
  NotebookEdit: onFile(() => t('tools.names.editNotebook')),

  Grep: searchContent,
  grep: searchContent,
  Search: searchContent,
  Glob: searchFiles,
  glob: searchFiles,
  LS: listFiles,
  ls: listFiles,
  list: listFiles,
  session_history: {
    title: () => t('tools.names.sessionHistory'),
    icon: ICON_SEARCH,
    extractSubtitle: firstText('query'),
  },

  fetch: openPage,
  WebFetch: openPage,
  web_fetch: openPage,
  websearch: searchWeb,
  WebSearch: searchWeb,
  web_search: searchWeb,
  browser: { title: browserCommandTitle, icon: ICON_WEB, extractSubtitle: browserCommandSubtitle },

  computer_use: { title: computerUseTitle, icon: ICON_COMPUTER, extractSubtitle: computerUseSubtitle },
  phone_use: { title: phoneUseTitle, icon: ICON_PHONE, extractSubtitle: phoneUseSubtitle },
  screenshot: { title: () => t('tools.names.screenshot'), icon: ICON_IMAGE },
  generate_image: makeImage,
  image_generation: makeImage,
  describe_image: describeImage,
  read_image: describeImage,

  update_plan: plan,
  TodoWrite: plan,
  ExitPlanMode: planProposal,
  exit_plan_mode: planProposal,
  Task: task,
  Agent: task,
  dispatch_task: {
    title: ({ tool }) => {
      const { tasks } = inputOf(tool);
      return Array.isArray(tasks)
        ? t('tools.taskGraph', { count: tasks.length })
        : t('tools.names.dispatchTask');
    },
    icon: ICON_DISPATCH,
    extractSubtitle: firstText('title', 'task', 'prompt', 'description'),
    extractTip: tipOf('dispatch'),
  },
  send_to_thread: toThread(() => t('tools.names.sendToThread')),
  close_task_thread: toThread(() => t('tools.names.closeTask')),
  stop_task_thread: toThread(() => t('tools.names.stopTask')),
  schedule,
  schedule_task: schedule,
  CronCreate: schedule,
  memory: {
    title: memoryTitle,
    icon: ICON_TODO,
    extractSubtitle: firstText('query', 'file_path'),
    extractTip: tipOf('memory'),
  },
  skill: {
    title: skillTitle,
    icon: ICON_SKILL,
    extractSubtitle: firstText('id', 'skill_id', 'name', 'query'),
    extractTip: tipOf('skill'),
  },

  AskUserQuestion: toUser(() => t('tools.names.question')),
  decision: toUser(() => t('tools.names.question')),
  ask_user: toUser(() => t('tools.names.askUser')),
  confirm_action: toUser(() => t('tools.names.confirmAction')),
  request_secret: toUser(() => t('tools.names.requestSecret')),
  request_handoff: toUser(() => t('tools.names.handoff')),
};

export const knownTools: ReadonlyMap<string, KnownToolEntry> = new Map(
  Object.entries(entries).map(([name, entry]) => [name, { ...entry, isMutable: isMutableTool(name) }]),
);

/** Empty for a tool without a title of its own. */
export function knownToolTitle(context: ToolRuleContext): string {
  const title = knownTools.get(context.tool.name)?.title ?? '';
  return typeof title === 'function' ? title(context) : title;
}
