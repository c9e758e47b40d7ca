/** The classes of display messages that decide what folds and what stands alone. */
import { isJsonObject } from '@/utils/json';
import type { AgentTextMessage, DisplayMessage, ToolCallMessage } from '../reducer/reducerTypes';
import { isInteractionRequestToolCall } from './interactionRequests';
import { PLAN_TOOLS } from './toolStep';
import { answersWithInterface } from './toolTraits';

/** An update of the plan, which the progress rail shows. */
export function isRailStateToolMessage(message: DisplayMessage): boolean {
  return message.kind === 'tool-call' && PLAN_TOOLS.has(toolNameOf(message));
}

/** The start of threads. A call that starts a list of them folds like any other while it runs. */
export function isThreadDispatchToolMessage(message: DisplayMessage): boolean {
  if (message.kind !== 'tool-call' || toolNameOf(message) !== 'dispatch_task') return false;
  const { state, input } = message.tool;
  return state !== 'running' || !(isJsonObject(input) && Array.isArray(input.tasks));
}

/** An ordinary working step: nothing that the user must see or answer. */
export function isCollapsibleToolMessage(message: DisplayMessage): message is ToolCallMessage {
  if (message.kind !== 'tool-call' || message.tool.permission?.status === 'pending') return false;
  const name = toolNameOf(message);
  return !(
    name === '' ||
    PLAN_TOOLS.has(name) ||
    isThreadDispatchToolMessage(message) ||
    isInteractionRequestToolCall(name, message.tool.result) ||
    answersWithInterface(message.tool)
  );
}

export function isThinkingMessage(message: DisplayMessage): boolean {
  return message.kind === 'agent-text' && message.isThinking === true;
}

export function isExecutionMessage(message: DisplayMessage): boolean {
  return isThinkingMessage(message) || isCollapsibleToolMessage(message);
}

/** A message with nothing but images, which were made while tools ran. */
export function isToolExecutionImageMessage(message: DisplayMessage): message is AgentTextMessage {
  return (
    message.kind === 'agent-text' &&
    !message.isThinking &&
    !message.error &&
    !message.text?.trim() &&
    !!message.images?.length &&
    !message.images.some((image) => image.display_only)
  );
}

/** Agents write the names of tools in any case. */
export function toolNameOf(message: ToolCallMessage): string {
  return message.tool.name.trim().toLowerCase();
}
