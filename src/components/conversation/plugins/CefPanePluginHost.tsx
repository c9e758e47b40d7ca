/** Keeps a plugin's page in the desktop's browser pane while it is visible. Here stands only why the pane can't show it. */
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { type ShownPluginPane, usePluginPane } from './usePluginPane';

type CefPanePluginHostProps = ShownPluginPane & {
  /** Of a page that anyone may open. */
  publicSessionId?: string;
};

export function CefPanePluginHost({ publicSessionId, ...shown }: CefPanePluginHostProps) {
  if (publicSessionId) return <Text>{t('publicPage.cefUnsupported')}</Text>;
  return <PluginPane {...shown} />;
}

function PluginPane(shown: ShownPluginPane) {
  const error = usePluginPane(shown);
  return error && <Text accessibilityRole="alert">{error}</Text>;
}
