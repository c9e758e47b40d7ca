import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type PresentationError, renderPresentationError } from '@/auth/account/presentationError';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useServerUrl } from '@/hooks/useServerUrl';
import { classifyNetworkFailure } from '@/net/networkDiagnostic';
import { ui } from '@/theme/sizeTokens';
import { NetworkDiagnosticCard, type NetworkDiagnosticCardProps } from './NetworkDiagnosticCard';

type SignInFailureProps = Pick<NetworkDiagnosticCardProps, 'onRetry' | 'onSwitchRegion'> & {
  error: PresentationError;
  diagnosticTestID?: string;
};

/** A form's current error: with a diagnosis where it looks like the network's fault, else as it stands. */
export function SignInFailure({ error, diagnosticTestID, ...actions }: SignInFailureProps) {
  const { theme } = useUnistyles();
  const serverUrl = useServerUrl();
  const text = renderPresentationError(error);
  if (classifyNetworkFailure(text, serverUrl) !== 'other') {
    return <NetworkDiagnosticCard {...actions} error={text} testID={diagnosticTestID} />;
  }
  return (
    <View style={styles.box} accessibilityRole="alert" testID="login-error">
      <Icon
        name="alert-circle-outline"
        size={ui.type.secondary.lineHeight}
        color={theme.colors.textDestructive}
      />
      <Text style={styles.text} selectable>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.textDestructive,
  },
  text: { ...ui.type.secondary, flex: 1, color: theme.colors.textDestructive },
}));
