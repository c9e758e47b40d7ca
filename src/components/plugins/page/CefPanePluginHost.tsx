/**
 * Shows a plugin's page in the desktop's browser pane while `visible` is set. A dialog explains why a page could not
 * open.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { Modal } from '@/modal/modalManager';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { t } from '@/text';
import { pluginPaneTab, showPluginPane } from './pluginPaneLifecycle';
import { type ShownPluginPane, usePluginPane } from './usePluginPane';

type CefPanePluginHostProps = ShownPluginPane & {
  /** A new object for each time that the user opens the page, which may be open already behind another tab. */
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
