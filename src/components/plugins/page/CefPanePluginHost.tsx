/** Keeps a plugin's page in the desktop's browser pane while it is visible. What keeps it out of there shows in a dialog. */
import { useEffect, useEffectEvent, useRef } from 'react';
import { Modal } from '@/modal/modalManager';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { t } from '@/text';
import { pluginPaneTab, showPluginPane } from './pluginPaneLifecycle';
import { type ShownPluginPane, usePluginPane } from './usePluginPane';

type CefPanePluginHostProps = ShownPluginPane & {
  /** Changes whenever the user asks for the page, which may be open behind another one. */
  request?: object;
  /** The user has closed the page's tab, or it could not be opened. */
  onClose: () => void;
};

export function CefPanePluginHost({ request, onClose, ...shown }: CefPanePluginHostProps) {
  const error = usePluginPane(shown);
  const hasTab = useCefBrowserPaneStore((panes) => pluginPaneTab(panes, shown) !== null);
  const hadTab = useRef(false);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (hadTab.current && !hasTab) close();
    hadTab.current = hasTab;
  }, [hasTab]);
  useEffect(() => {
    if (!error) return;
    Modal.alert(t('common.error'), error);
    close();
  }, [error]);

  const show = useEffectEvent(() => showPluginPane(shown));
  useEffect(() => {
    if (request) show().catch(() => {});
  }, [request]);
  return null;
}
