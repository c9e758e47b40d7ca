import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { SandboxWebView } from '@/components/generativeUi/sandbox/SandboxWebView';
import { useOwnWidth } from '@/components/generativeUi/useOwnWidth';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { buildMermaidPage, mermaidPageHeight, PAGE_PADDING, sourceMarkup } from './mermaidPage';
import { drawMermaid } from './mermaidWorker';

export type MermaidFrameProps = {
  source: string;
  /** Called once the diagram, or in its place the source, is shown at this height. */
  onDrawn: (height: number) => void;
};

export function MermaidFrame({ source, onDrawn }: MermaidFrameProps) {
  const { colors, dark } = useUnistyles().theme;
  const { width, view } = useOwnWidth();
  const [content, setContent] = useState<string | null>(null);

  useEffect(() => {
    if (width === 0) return;
    let isCurrent = true;
    const show = (svg: string | null) => {
      if (isCurrent) setContent(svg ?? sourceMarkup(source));
    };
    drawMermaid(source, width - 2 * PAGE_PADDING, dark).then(show, (error) => {
      frontendLog(`[MermaidFrame] no drawing: ${errorText(error)}`, 'warn');
      show(null);
    });
    return () => {
      isCurrent = false;
    };
  }, [source, width, dark]);

  const onMessage = (message: unknown) => {
    const height = mermaidPageHeight(message);
    if (height !== null) onDrawn(height);
  };
  return (
    <View {...view} style={styles.fill}>
      {content !== null && (
        <SandboxWebView
          document={buildMermaidPage(content, { background: colors.chat.panel, color: colors.text })}
          onMessage={onMessage}
          scrolls={false}
          title={source}
          testID="markdown-diagram-page"
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
