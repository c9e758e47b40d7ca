/** Says where a terminal's link can be opened. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { t } from '@/text';

export function TerminalConnectScreen() {
  const signedIn = useIsSignedIn();
  return (
    <View style={styles.page} testID="screen-terminal-connect">
      {signedIn ? (
        <CenteredNotice
          icon="laptop-outline"
          title={t('terminal.webBrowserRequired')}
          hint={t('terminal.webBrowserRequiredDescription')}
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
