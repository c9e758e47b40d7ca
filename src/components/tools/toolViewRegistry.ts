/** The view of each tool whose calls have one of their own. */
import type { ToolViewComponent } from './toolViewTypes';

/** Inside the open card. */
const toolViewRegistry: ReadonlyMap<string, ToolViewComponent> = new Map([]);

/** On a screen of their own. */
const toolFullViewRegistry: ReadonlyMap<string, ToolViewComponent> = new Map([]);

export function getToolViewComponent(name: string): ToolViewComponent | undefined {
  return toolViewRegistry.get(name);
}

export function getToolFullViewComponent(name: string): ToolViewComponent | undefined {
  return toolFullViewRegistry.get(name);
}
