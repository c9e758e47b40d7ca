/** Names the machine on which a page works. */
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import { machineInWords } from '@/sync/machines/machineInWords';
import { useStorage } from '@/sync/store/storage';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

type MachineNameProps = { machineId: string | undefined };

/** For settings pages, beside which no sidebar names a machine. Shown where the account has several. */
export function PageMachineName({ machineId }: MachineNameProps) {
  const words = useStorage((state) => machineInWords(state, machineId));
  return words ? <Name words={words} /> : null;
}

/** For all other pages. Shown where the sidebar names another machine. */
export function OtherMachineName({ machineId }: MachineNameProps) {
  const words = useOtherMachineName(machineId);
  return words ? <Name words={words} /> : null;
}

function Name({ words }: { words: string }) {
  return (
    <Text accessibilityRole="header" aria-level={2} style={styles.name} testID="page-machine">
      {words}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
}));
