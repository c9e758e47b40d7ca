/** Explains where a terminal's link can be opened. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { platformName } from '@/platform/runningApp';
import { t } from '@/text';
import { isTauri } from '@/utils/tauri';

export function TerminalConnectScreen() {
  const signedIn = useIsSignedIn();
  const isInBrowser = platformName() === 'web' && !isTauri();
  return (
    <View style={styles.page} testID="screen-terminal-connect">
      {signedIn ? (
        <CenteredNotice
          icon="laptop-outline"
          title={t(isInBrowser ? 'terminal.connectTerminal' : 'terminal.webBrowserRequired')}
          hint={t(isInBrowser ? 'terminal.openLinkHere' : 'terminal.webBrowserRequiredDescription')}
        />
      ) : (
        <CenteredNotice
          icon="desktop-outline"
          title={t('i18nAuth.localMode')}
          hint={t('i18nAuth.linkingHint')}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
