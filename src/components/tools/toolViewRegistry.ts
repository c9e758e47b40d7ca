/** The view of each tool whose calls have one of their own. Its bundle loads when it is first shown. */
import type { ViewSource } from '@/components/ui/onDemand';
import type { KnownToolName } from '@/sync/transcript/items/toolTraits';
import type { ToolViewComponent, ToolViewProps } from './toolViewTypes';

export type ToolViewSource = ViewSource<ToolViewProps>;

const view = (load: () => Promise<ToolViewComponent>): ToolViewSource => ({ load });

const bashViews = () => import('./views/BashViews');
const searchViews = () => import('./views/SearchViews');
const planViews = () => import('./views/PlanViews');
const editViews = () => import('./views/EditViews');
const multiEditViews = () => import('./views/MultiEditViews');
const askUserQuestion = view(() => import('./views/AskUserQuestionView').then((m) => m.AskUserQuestionView));
const todo = view(() => planViews().then((m) => m.TodoView));
const task = view(() => import('./views/TaskView').then((m) => m.TaskView));
const imageGeneration = view(() => import('./views/ImageGenerationView').then((m) => m.ImageGenerationView));
const computerUse = view(() => import('./views/ComputerUseView').then((m) => m.ComputerUseView));

/** Views inside the open card. */
const toolViewRegistry: ReadonlyMap<string, ToolViewSource> = new Map<KnownToolName, ToolViewSource>([
  ['AskUserQuestion', askUserQuestion],
  ['Bash', view(() => bashViews().then((m) => m.BashView))],
  ['grep', view(() => searchViews().then((m) => m.GrepView))],
  ['glob', view(() => searchViews().then((m) => m.GlobView))],
  ['fetch', view(() => import('./views/FetchView').then((m) => m.FetchView))],
  ['update_plan', todo],
  ['TodoWrite', todo],
  ['ExitPlanMode', view(() => planViews().then((m) => m.ExitPlanToolView))],
  ['Task', task],
  ['Agent', task],
  ['memory', view(() => import('./views/MemoryView').then((m) => m.MemoryView))],
  ['dispatch_task', view(() => import('./views/DispatchTaskView').then((m) => m.DispatchTaskView))],
  ['Edit', view(() => editViews().then((m) => m.EditView))],
  ['MultiEdit', view(() => multiEditViews().then((m) => m.MultiEditView))],
  ['Write', view(() => editViews().then((m) => m.WriteView))],
  ['computer_use', computerUse],
  ['phone_use', computerUse],
  ['browser', view(() => import('./views/BrowserView').then((m) => m.BrowserView))],
  ['screenshot', view(() => import('./views/ScreenshotView').then((m) => m.ScreenshotView))],
  ['describe_image', view(() => import('./views/DescribeImageView').then((m) => m.DescribeImageView))],
  ['generate_image', imageGeneration],
  ['image_generation', imageGeneration],
]);

/** Views on a screen of their own. */
const toolFullViewRegistry: ReadonlyMap<string, ToolViewSource> = new Map<KnownToolName, ToolViewSource>([
  ['Bash', view(() => bashViews().then((m) => m.BashViewFull))],
  ['Task', task],
  ['Agent', task],
  ['Edit', view(() => editViews().then((m) => m.EditViewFull))],
  ['MultiEdit', view(() => multiEditViews().then((m) => m.MultiEditViewFull))],
  ['generate_image', imageGeneration],
  ['image_generation', imageGeneration],
]);

export function getToolViewComponent(name: string): ToolViewSource | undefined {
  return toolViewRegistry.get(name);
}

export function getToolFullViewComponent(name: string): ToolViewSource | undefined {
  return toolFullViewRegistry.get(name);
}
