import { useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import { randomUUID } from '@/utils/randomUUID';
import { scriptJson } from '@/utils/scriptJson';
import type { PageWebViewProps } from './PageWebView';
import { createPageReader } from './pageTraffic';

export const SHOWS_WEBSITES: boolean = true;

export function PageWebView({
  ref,
  source,
  onMessage,
  onStart,
  onFlood,
  allowLoad,
  onNavigation,
  onLoad,
  incognito = false,
  title,
  testID,
}: PageWebViewProps) {
  const view = useRef<WebView>(null);
  const [key] = useState(randomUUID);
  const [read] = useState(() => createPageReader());
  const [isTakenDown, setTakenDown] = useState(false);
  useImperativeHandle(
    ref,
    () => ({
      post: (text) =>
        view.current?.injectJavaScript(`window[${scriptJson(key)}]?.(${scriptJson(text)}); true`),
    }),
    [key],
  );
  if (isTakenDown) return null;
  const handleMessage = (text: string) => {
    const isOwn = text.startsWith(key);
    const said = isOwn ? text.slice(key.length) : text;
    const admitted = read(() => said);
    if (!admitted) {
      setTakenDown(true);
      return onFlood?.();
    }
    if (!isOwn) return;
    if (said === key) onStart?.();
    else onMessage?.(admitted.message);
  };

  const isPage = 'html' in source;
  return (
    <WebView
      key={isPage ? source.html : source.url}
      ref={view}
      source={isPage ? { html: markedDocument(source.html, key) } : { uri: source.url }}
      // The library hands an address outside this list to the system's browser.
      originWhitelist={['*']}
      // Pages that a website frames count as part of it.
      onShouldStartLoadWithRequest={({ url, isTopFrame }) => !isTopFrame || (allowLoad?.(url) ?? true)}
      onNavigationStateChange={({ url }) => onNavigation?.(url)}
      onMessage={({ nativeEvent }) => handleMessage(nativeEvent.data)}
      onLoadEnd={onLoad}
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
  app.postMessage(key + key);
})()</script>${html}`;
}

const styles = StyleSheet.create({ clear: { flex: 1, backgroundColor: 'transparent' } });
