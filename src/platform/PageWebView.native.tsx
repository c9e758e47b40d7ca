import { useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import { parseJson } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';
import { scriptJson } from '@/utils/scriptJson';
import type { PageWebViewProps } from './PageWebView';
import { MEMORY_STORAGE } from './pageScript';
import { usePageProcess } from './usePageProcess';

export const SHOWS_WEBSITES: boolean = true;

export function PageWebView({
  ref,
  source,
  onMessage,
  onStart,
  onStop,
  allowLoad,
  onNavigation,
  onLoad,
  incognito = false,
  title,
  testID,
}: PageWebViewProps) {
  const view = useRef<WebView>(null);
  const [key] = useState(randomUUID);
  const [isTakenDown, setTakenDown] = useState(false);
  useImperativeHandle(
    ref,
    () => ({
      post: (text) =>
        view.current?.injectJavaScript(`window[${scriptJson(key)}]?.(${scriptJson(text)}); true`),
    }),
    [key],
  );
  const takeDown = () => {
    setTakenDown(true);
    onStop?.('overload');
  };
  const { restarts, events } = usePageProcess({ onGiveUp: takeDown });
  if (isTakenDown) return null;
  const handleMessage = (text: string) => {
    if (!text.startsWith(key)) return;
    const said = text.slice(key.length);
    if (said === key) onStart?.();
    else onMessage?.(parseJson(said) ?? said);
  };

  const isPage = 'html' in source;
  const mayShow = (url: string) => allowLoad?.(url) ?? true;
  return (
    <WebView
      key={`${restarts} ${isPage ? source.html : source.url}`}
      ref={view}
      source={isPage ? { html: markedDocument(source.html, key) } : { uri: source.url }}
      // The library hands an address outside this list to the system's browser.
      originWhitelist={['*']}
      // Pages that a website frames count as part of it. Android asks only for the website itself, and doesn't say so.
      onShouldStartLoadWithRequest={({ url, isTopFrame }) => isTopFrame === false || mayShow(url)}
      // Android doesn't ask before a page sends a form, and goes ahead when the answer takes long.
      onLoadStart={({ nativeEvent }) => !mayShow(nativeEvent.url) && view.current?.goBack()}
      onNavigationStateChange={({ url }) => onNavigation?.(url)}
      onMessage={({ nativeEvent }) => handleMessage(nativeEvent.data)}
      onLoadEnd={({ nativeEvent }) => onLoad?.(isPage ? undefined : nativeEvent.url)}
      {...events}
      incognito={incognito}
      allowFileAccess={false}
      allowFileAccessFromFileURLs={false}
      allowUniversalAccessFromFileURLs={false}
      javaScriptCanOpenWindowsAutomatically={false}
      // A link to a new window opens in this one.
      setSupportMultipleWindows={false}
      mixedContentMode="never"
      accessibilityLabel={title}
      testID={testID}
      style={styles.clear}
    />
  );
}

/**
 * The library gives its message channel to every site that the view shows, and to the frames in it. Only this page
 * learns the key, without which the app ignores messages.
 */
function markedDocument(html: string, key: string): string {
  return `<!doctype html><script>(() => {
  document.currentScript.remove();
  const key = ${scriptJson(key)};
  const app = window.ReactNativeWebView;
  window.ReactNativeWebView = { postMessage: (text) => app.postMessage(key + text) };
  window[key] = (text) => postMessage(text, '*');
  app.postMessage(key + key);${MEMORY_STORAGE}
})()</script>${html}`;
}

const styles = StyleSheet.create({ clear: { flex: 1, backgroundColor: 'transparent' } });
