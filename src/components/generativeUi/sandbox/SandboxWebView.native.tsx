import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { WebView } from 'react-native-webview';
import { PAGE_WORDS } from '@/platform/pageScript';
import { usePageProcess } from '@/platform/usePageProcess';
import { parseJson } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';
import { scriptJson } from '@/utils/scriptJson';
import { isAllowedNativeNavigation, shellDocument } from './pageWalls';
import type { SandboxWebViewProps } from './SandboxWebView';
import { usePageLife } from './usePageLife';

export function SandboxWebView({
  ref,
  document,
  onMessage,
  onGesture,
  onStart,
  onLeave,
  onStop,
  scrolls = true,
  workers,
  title,
  testID,
}: SandboxWebViewProps) {
  const view = useRef<WebView>(null);
  const [key] = useState(randomUUID);
  const [isTakenDown, setTakenDown] = useState(false);
  const { handleWord } = usePageLife({ onStart, onLeave, onGesture });
  const { dark } = useUnistyles().theme;
  const [startedDark] = useState(dark);
  useImperativeHandle(
    ref,
    () => ({
      post: (text) => view.current?.injectJavaScript(`postToPage(${scriptJson(text)}); true`),
    }),
    [],
  );
  useEffect(() => view.current?.injectJavaScript(`setDark(${dark}); true`), [dark]);

  const takeDown = () => {
    setTakenDown(true);
    onStop?.('overload');
  };
  const { restarts, events } = usePageProcess({ onGiveUp: takeDown });
  if (isTakenDown) return null;
  const receive = (text: string) => {
    if (!text.startsWith(key)) return;
    const said = text.slice(key.length);
    const word = PAGE_WORDS.find((known) => said === key + known);
    if (word) handleWord(word);
    else onMessage?.(parseJson(said) ?? said);
  };

  return (
    <WebView
      key={`${restarts} ${document}`}
      ref={view}
      source={{
        html: shellDocument(document, { key, scrolls, dark: startedDark, workers }),
        baseUrl: 'about:blank',
      }}
      // With an address outside this list, the library would open the system's browser.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url }) => isAllowedNativeNavigation(url)}
      onMessage={({ nativeEvent }) => receive(nativeEvent.data)}
      {...events}
      incognito
      cacheEnabled={false}
      allowFileAccess={false}
      allowFileAccessFromFileURLs={false}
      allowUniversalAccessFromFileURLs={false}
      javaScriptCanOpenWindowsAutomatically={false}
      setSupportMultipleWindows={false}
      mixedContentMode="never"
      allowsLinkPreview={false}
      allowsInlineMediaPlayback
      // The page scrolls within its own frame.
      scrollEnabled={false}
      nestedScrollEnabled={scrolls}
      accessibilityLabel={title}
      testID={testID}
      style={styles.clear}
    />
  );
}

const styles = StyleSheet.create({ clear: { flex: 1, backgroundColor: 'transparent' } });
