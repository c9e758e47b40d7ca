/**
 * Runs the actions of a surface. An event becomes a message from the user to the agent. A function changes the
 * surface's data, opens a link, or calls the conversation's machine.
 */
import { failureWords } from '@/text/failureWords';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { revealHidden } from '@/utils/revealHidden';
import { itemText } from '../inline/uiValues';
import { formatBridgeMessage } from '../sandbox/submitEnvelope';
import { type A2uiActionMessage, buildActionMessage, isFunctionCall } from './a2uiMessages';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { resolveDataPointer } from './dataPointer';
import {
  type A2uiEvaluationContext,
  evaluateArgs,
  evaluateDynamicValue,
  evaluateSyncFunctionCall,
} from './functions';
import { getFunctionDefinition } from './localFunctions';
import { noteMoved, openContext } from './typedData';

type Args = Record<string, unknown>;

/** Precedes the event's name when the event has no text of its own. The agent reads this in every language. */
const EVENT_HEADLINE = '提交操作 ';

export type Consent = {
  /** Whether the call contains what the user has typed into a hidden field. */
  holdsSecret: boolean;
  /** Is called once the user has agreed. */
  onStart: () => void;
};

export type A2uiDispatcherHooks = {
  store: A2uiSurfaceStore;
  onOpenUrl?: (url: string) => void;
  onSendUserMessage?: (text: string, message: A2uiActionMessage) => unknown;
  callMcpTool?: (name: string, args: Args, consent: Consent) => Promise<unknown>;
  callPluginRpc?: (pluginId: string, method: string, params: Args, consent: Consent) => Promise<unknown>;
};

export type A2uiDispatchOptions = {
  scopePath?: string;
  itemIndex?: number;
  userActivated: boolean;
};

export type A2uiDispatcher = ReturnType<typeof createActionDispatcher>;

export function createActionDispatcher(hooks: A2uiDispatcherHooks) {
  const { store } = hooks;
  /** For each path, the number of the latest call that writes there. The results of earlier ones are ignored. */
  const latestCalls = new Map<string, number>();

  const setData = (surfaceId: string, path: string, value: unknown) =>
    store.applyMessage({ version: '1.0', updateDataModel: { surfaceId, path, value } });

  const sendEvent = async (
    surfaceId: string,
    sourceComponentId: string,
    event: Args,
    context: A2uiEvaluationContext,
  ): Promise<A2uiActionMessage> => {
    const name = itemText(event.name);
    const data = evaluateArgs(event.context, context);
    // What was typed into a hidden field goes only into the event's data, marked so that neither the conversation nor
    // this device shows or keeps it.
    const open = openContext(store, surfaceId, context);
    const openData = evaluateArgs(event.context, open);
    const hidden = Object.keys(data).filter((key) => !plainDataEqual(data[key], openData[key]));
    const userMessage = revealHidden(itemText(evaluateDynamicValue(event.userMessage, open)).trim());
    const label = userMessage || EVENT_HEADLINE + name;
    const source = { kind: 'widget', widgetId: surfaceId, ...(hidden.length > 0 && { hidden }) } as const;
    const hasData = Object.keys(data).length > 0;
    const text = hasData ? formatBridgeMessage({ type: 'submit', action: name, label, data }, source) : label;
    const reportsAll = store.getSurface(surfaceId)?.sendDataModel;
    const message = buildActionMessage({
      name,
      surfaceId,
      sourceComponentId,
      ...(userMessage && { userMessage }),
      context: reportsAll ? { ...data, __dataModel: context.dataModel } : data,
    });
    await hooks.onSendUserMessage?.(text, message);
    return message;
  };

  const updateData = (surfaceId: string, { updates, path, value }: Args, scopePath: string) => {
    if (Array.isArray(updates)) {
      for (const update of updates) {
        if (isJsonObject(update) && typeof update.path === 'string') {
          setData(surfaceId, update.path, update.value);
        }
      }
    } else if (isJsonObject(updates)) {
      for (const [name, newValue] of Object.entries(updates)) {
        setData(surfaceId, resolveDataPointer(name, scopePath), newValue);
      }
    } else if (typeof path === 'string') {
      setData(surfaceId, resolveDataPointer(path, scopePath), value);
    }
  };

  const callMachine = async (
    surfaceId: string,
    fnName: string,
    targetDataPath: unknown,
    scopePath: string,
    call: (onStart: () => void) => Promise<unknown>,
    { showsFailure }: { showsFailure: boolean },
  ): Promise<unknown> => {
    const target =
      typeof targetDataPath === 'string' && targetDataPath
        ? resolveDataPointer(targetDataPath, scopePath)
        : null;
    const key = JSON.stringify([surfaceId, target]);
    let startedAt = Date.now();
    let number = 0;
    const start = () => {
      startedAt = Date.now();
      number = (latestCalls.get(key) ?? 0) + 1;
      latestCalls.set(key, number);
    };
    const status = () => {
      const at = Date.now();
      return { latencyMs: Math.max(1, at - startedAt), fnName, at };
    };
    try {
      const result = await call(start);
      if (!target || latestCalls.get(key) === number) {
        if (target) setData(surfaceId, target, result);
        store.noteRpcStatus(surfaceId, status());
      }
      return result;
    } catch (error) {
      if (showsFailure) store.noteRpcStatus(surfaceId, { ...status(), error: failureWords(error) });
      throw error;
    }
  };

  return {
    /** Resolves with the result of the action. Rejects when the machine reports a failure. */
    async dispatch(
      surfaceId: string,
      sourceComponentId: string,
      action: unknown,
      { scopePath = '', itemIndex, userActivated }: A2uiDispatchOptions,
    ): Promise<unknown> {
      const { event, functionCall } = asJsonObject(action);
      const context = {
        dataModel: store.getSurface(surfaceId)?.dataModel ?? {},
        scopePath,
        itemIndex,
        allowActivation: userActivated,
      };
      if (isJsonObject(event)) return sendEvent(surfaceId, sourceComponentId, event, context);
      if (!isFunctionCall(functionCall)) return undefined;

      const { '@call': name } = functionCall;
      const definition = getFunctionDefinition(name);
      if (definition?.requiresUserActivation && !userActivated) {
        throw new Error(`INVALID_FUNCTION_CALL: "${name}" requires user activation`);
      }
      const args = evaluateArgs(functionCall.args, context);
      const holdsSecret = () =>
        !plainDataEqual(args, evaluateArgs(functionCall.args, openContext(store, surfaceId, context)));
      switch (definition?.name) {
        case 'openUrl': {
          const url = itemText(args.url).trim();
          if (/^https:\/\//i.test(url)) hooks.onOpenUrl?.(url);
          return true;
        }
        case 'updateDataModel':
          noteMoved(store, surfaceId, functionCall.args, context);
          updateData(surfaceId, args, scopePath);
          return true;
        case 'callMcpTool': {
          const { callMcpTool } = hooks;
          const tool = itemText(args.name);
          const values = asJsonObject(args.arguments);
          const call =
            callMcpTool &&
            ((onStart: () => void) => callMcpTool(tool, values, { holdsSecret: holdsSecret(), onStart }));
          return (
            call && callMachine(surfaceId, tool, args.targetDataPath, scopePath, call, { showsFailure: true })
          );
        }
        case 'callPluginRpc': {
          const { callPluginRpc } = hooks;
          const [pluginId, method] = [itemText(args.pluginId), itemText(args.method)];
          const values = asJsonObject(args.params);
          const call =
            callPluginRpc &&
            ((onStart: () => void) =>
              callPluginRpc(pluginId, method, values, { holdsSecret: holdsSecret(), onStart }));
          const fnName = `${pluginId}.${method}`;
          return (
            call &&
            callMachine(surfaceId, fnName, args.targetDataPath, scopePath, call, { showsFailure: false })
          );
        }
        default:
          return evaluateSyncFunctionCall(functionCall, context);
      }
    },
  };
}
