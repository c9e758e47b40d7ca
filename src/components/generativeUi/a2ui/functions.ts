/**
 * Computes the values of a surface: literals, references into its data, and function calls. The action dispatcher runs
 * every function that affects anything outside the surface.
 */
import { asJsonObject, isJsonObject } from '@/utils/json';
import { itemText } from '../inline/uiValues';
import { type A2uiFunctionCall, isDataBinding, isFunctionCall } from './a2uiMessages';
import { getByPointer, resolveDataPointer, unescapeA2uiLiteralString } from './dataPointer';
import { type A2uiEvaluationContext, getFunctionDefinition } from './localFunctions';

export { interpolateFormatString } from './localFunctions';
export type { A2uiEvaluationContext };

export function evaluateDynamicValue(value: unknown, context: A2uiEvaluationContext): unknown {
  if (typeof value === 'string') return unescapeA2uiLiteralString(value);
  if (Array.isArray(value)) return value.map((item) => evaluateDynamicValue(item, context));
  if (isDataBinding(value)) {
    return getByPointer(context.dataModel, resolveDataPointer(value['@path'], context.scopePath));
  }
  if (isFunctionCall(value)) return evaluateSyncFunctionCall(value, context);
  return isJsonObject(value) ? evaluateArgs(value, context) : value;
}

/** Evaluates every member of the arguments. */
export function evaluateArgs(args: unknown, context: A2uiEvaluationContext): Record<string, unknown> {
  const members = isJsonObject(args) ? Object.entries(args) : [];
  return Object.fromEntries(members.map(([name, value]) => [name, evaluateDynamicValue(value, context)]));
}

/** Returns undefined for an unknown function. Throws for a function that only a press may start. */
export function evaluateSyncFunctionCall(call: A2uiFunctionCall, context: A2uiEvaluationContext): unknown {
  const { '@call': name, args } = call;
  const definition = getFunctionDefinition(name);
  if (definition?.requiresUserActivation && !context.allowActivation) {
    throw new Error(
      `INVALID_FUNCTION_CALL: "${name}" requiresUserActivation and cannot run in passive evaluation`,
    );
  }
  const inputs = evaluateArgs(args, context);
  return definition?.run?.(
    name === 'formatString' ? { ...inputs, ...literalTemplate(args) } : inputs,
    context,
  );
}

/** The template keeps its escapes, which distinguish its placeholders from other text. */
function literalTemplate(args: unknown): { value?: string; template?: string } {
  const { value, template } = asJsonObject(args);
  return {
    ...(typeof value === 'string' && { value }),
    ...(typeof template === 'string' && { template }),
  };
}

/** Whether all checks of a component pass, and the messages of those that fail. */
export function evaluateChecks(
  checks: unknown,
  context: A2uiEvaluationContext,
): { valid: boolean; messages: string[] } {
  const passive = { ...context, allowActivation: false };
  const messages = (Array.isArray(checks) ? checks.filter(isJsonObject) : [])
    .filter(({ condition }) => !isMet(condition, passive))
    .map(({ message }) => itemText(message) || 'Validation check failed');
  return { valid: messages.length === 0, messages };
}

function isMet(condition: unknown, context: A2uiEvaluationContext): boolean {
  try {
    return Boolean(evaluateDynamicValue(condition, context));
  } catch {
    return false;
  }
}
