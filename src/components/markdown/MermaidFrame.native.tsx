import { useUnistyles } from 'react-native-unistyles';
import { SandboxWebView } from '@/components/generativeUi/sandbox/SandboxWebView';
import { useLazyModule } from '@/hooks/useLazyModule';
import { readLargeText } from '@/platform/largeText';
import { lazyModule } from '@/utils/lazyModule';
import type { MermaidFrameProps } from './MermaidFrame';
import { buildDrawingPage, mermaidPageHeight } from './mermaidPage';

const library = lazyModule('the diagram library', async () => ({ script: await readLargeText('mermaid') }));

/** A phone's web view has a process of its own, so the page can draw the diagram itself. */
export function MermaidFrame({ source, onDrawn }: MermaidFrameProps) {
  const { colors, dark } = useUnistyles().theme;
  const script = useLazyModule(library)?.script;
  if (!script) return null;
  const look = { background: colors.chat.panel, color: colors.text };
  const onMessage = (message: unknown) => {
    const height = mermaidPageHeight(message);
    if (height !== null) onDrawn(height);
  };
  return (
    <SandboxWebView
      document={buildDrawingPage(source, look, script, dark)}
      onMessage={onMessage}
      scrolls={false}
      title={source}
      testID="markdown-diagram-page"
    />
  );
}
