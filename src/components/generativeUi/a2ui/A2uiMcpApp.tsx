/**
 * The page of an MCP App within a surface. Some of its data is synchronised with the surface's data in both directions.
 */
import { useUnistyles } from 'react-native-unistyles';
import { asJsonObject } from '@/utils/json';
import { asStrArray } from '../inline/uiValues';
import { McpAppPanel } from '../McpAppPanel';
import { type A2uiViewProps, leaveField, readNumber, readText } from './a2uiRenderContext';
import { callToolForPage } from './sessionMachineCalls';
import { noteTyped, withoutSecrets } from './typedData';
import { useSurface } from './useSurface';

const HEIGHT = 240;

export function A2uiMcpApp(props: A2uiViewProps) {
  const { comp, rctx } = props;
  const { store, surfaceId } = rctx;
  const { sessionId, messageId, onSend, onOpenUrl } = rctx.actions;
  const { accent } = useUnistyles().theme.colors;
  const { dataModel } = useSurface(store, surfaceId) ?? {};
  const html = readText(props, 'htmlContent', 'html');
  if (!html) return null;

  const callTool = async (name: string, args: Record<string, unknown>, onStart?: () => void) => {
    let startedAt = Date.now();
    const result = await callToolForPage(rctx.actions, name, args, () => {
      startedAt = Date.now();
      onStart?.();
    });
    const at = Date.now();
    store.noteRpcStatus(surfaceId, { latencyMs: Math.max(1, at - startedAt), fnName: name, at });
    return result;
  };
  const changeData = (path: string, value: unknown) => {
    // What the user has typed into the page stays theirs when the page is gone.
    noteTyped(store, surfaceId);
    leaveField();
    store.setAtPointer(surfaceId, path, value);
  };
  return (
    <McpAppPanel
      source={html}
      title={readText(props, 'title') || 'MCP App'}
      color={accent.base}
      height={readNumber(props, 'height', HEIGHT)}
      allowedTools={asStrArray(props.values.allowedTools).filter(Boolean)}
      dataPaths={pathsOf(comp.data)}
      // The page could show the secrets, or pass them on.
      outerDataModel={dataModel && withoutSecrets(store, surfaceId, dataModel)}
      onDataModelChange={changeData}
      onOpenUrl={onOpenUrl}
      onCallTool={callTool}
      deliver={onSend && (async (text) => onSend(text))}
      submitSource={{
        kind: 'widget',
        widgetId: `${surfaceId}:${comp.id}`,
        ...(messageId && { messageId }),
        ...(sessionId && { sessionId }),
      }}
    />
  );
}

/** The page's data keys, with the path in the surface's data that each mirrors. */
function pathsOf(data: unknown): Record<string, string> {
  const paths = Object.entries(asJsonObject(asJsonObject(data).paths));
  return Object.fromEntries(
    paths.flatMap(([key, path]) => (typeof path === 'string' ? [[key, path] as const] : [])),
  );
}
