/** The route of a plugin's public page, whose URL names the plugin and the conversation. */
import { useLocalSearchParams } from 'expo-router';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { t } from '@/text';
import { PublicPluginPage } from './PublicPluginPage';

export function PublicPluginPageRoute() {
  const { machineId, pluginId, pageId, sessionId } = useLocalSearchParams();
  // Behind another screen, the page must not go on calling the machine.
  if (!useScreenInFront()) return null;
  if (!isId(machineId) || !isId(pluginId) || !isId(pageId) || !isId(sessionId)) {
    return <CenteredNotice icon={null} hint={t('i18nMerge.pluginParams')} />;
  }
  const page = { machineId, pluginId, pageId, sessionId };
  return (
    <ScreenScroll>
      <PublicPluginPage key={JSON.stringify(page)} {...page} />
    </ScreenScroll>
  );
}

function isId(parameter: string | string[] | undefined): parameter is string {
  return typeof parameter === 'string' && parameter !== '';
}
