/** An interface that an MCP server's tool has returned: a surface, or a page in the sandbox. */
import { memo } from 'react';
import { onDemand } from '@/components/ui/onDemand';
import { isJsonObject, parseJson } from '@/utils/json';
import { A2uiFallback } from './a2ui/A2uiFallback';
import { callToolForPage } from './a2ui/sessionMachineCalls';
import type { InlineUiActions } from './inlineUiActions';
import { linkOpener } from './linkOpener';
import { toneColor } from './toneColors';

const A2uiSurfaceBlock = onDemand(async () => (await import('./a2ui/A2uiSurfaceBlock')).A2uiSurfaceBlock);
const McpAppPanel = onDemand(async () => (await import('./McpAppPanel')).McpAppPanel);

type McpUiResourceBlockProps = { source: string; incomplete?: boolean; actions: InlineUiActions };

export const McpUiResourceBlock = memo(function McpUiResourceBlock({
  source,
  incomplete = false,
  actions,
}: McpUiResourceBlockProps) {
  if (incomplete) return <A2uiFallback source={source} streaming />;
  const resource = parseJson(source);
  if (!isJsonObject(resource) || typeof resource.text !== 'string') return null;
  const { text, mimeType } = resource;
  const type = typeof mimeType === 'string' ? mimeType.toLowerCase() : '';
  if (type.includes('application/a2ui+json')) {
    return <A2uiSurfaceBlock source={text} incomplete={false} actions={actions} />;
  }
  return type.includes('text/html') ? <McpApp html={text} resource={resource} actions={actions} /> : null;
});

type McpAppProps = { html: string; resource: Record<string, unknown>; actions: InlineUiActions };

function McpApp({ html, resource: { title, uri, allowedTools }, actions }: McpAppProps) {
  const { sessionId, messageId, onSend, onOpenUrl } = actions;
  return (
    <McpAppPanel
      source={html}
      title={typeof title === 'string' ? title : ''}
      color={toneColor('info', '')}
      allowedTools={Array.isArray(allowedTools) ? allowedTools : []}
      onOpenUrl={linkOpener({ open: onOpenUrl, written: () => html })}
      onCallTool={(name, args, onStart) => callToolForPage(actions, name, args, onStart)}
      deliver={onSend && (async (text) => onSend(text))}
      submitSource={{
        kind: 'widget',
        widgetId: typeof uri === 'string' && uri ? uri : 'mcp-app',
        ...(messageId && { messageId }),
        ...(sessionId && { sessionId }),
      }}
    />
  );
}
