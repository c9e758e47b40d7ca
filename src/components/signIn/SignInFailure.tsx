import { StyleSheet } from 'react-native-unistyles';
import { type PresentationError, renderPresentationError } from '@/auth/account/presentationError';
import { FailureText } from '@/components/ui/StatusText';
import { useServerUrl } from '@/hooks/useServerUrl';
import { classifyNetworkFailure } from '@/net/networkDiagnostic';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { NetworkDiagnosticCard, type NetworkDiagnosticCardProps } from './NetworkDiagnosticCard';

type SignInFailureProps = Pick<NetworkDiagnosticCardProps, 'onRetry' | 'onSwitchRegion'> & {
  error: PresentationError;
  diagnosticTestID?: string;
};

/** Shows a form's current error, with a diagnosis if the network may be the cause. */
export function SignInFailure({ error, diagnosticTestID, ...actions }: SignInFailureProps) {
  const serverUrl = useServerUrl();
  const text = renderPresentationError(error);
  if (classifyNetworkFailure(text, serverUrl) !== 'other') {
    return <NetworkDiagnosticCard {...actions} error={text} testID={diagnosticTestID} />;
  }
  return (
    <FailureText color="textDestructive" style={styles.box} testID="login-error">
      {failureWords(text)}
    </FailureText>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    alignSelf: 'stretch',
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.textDestructive,
  },
}));
