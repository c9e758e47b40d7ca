/** The header of every task page, with its title and buttons to go back and to close it. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { t } from '@/text';

export type TaskPageChromeProps = {
  kind: 'detail' | 'card' | 'thread' | 'newTask';
  title: string;
  /** The title of the page that the back button leads to. */
  backLabel?: string;
  onBack: () => void;
  onClose: () => void;
  children?: ReactNode;
};

export function TaskPageChrome({ kind, title, backLabel, onBack, onClose, children }: TaskPageChromeProps) {
  return (
    <View style={styles.page} testID={`task-page-${kind}`}>
      <DetailBackBar
        title={title}
        backLabel={backLabel || t('i18nSession.progress')}
        onBack={onBack}
        safeTop={false}
        right={
          <IconButton icon="close" label={t('i18nWobba.close')} onPress={onClose} testID="task-page-close" />
        }
        testID="task-page-back"
      />
      <View style={styles.body}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, minHeight: 0, backgroundColor: theme.colors.surface },
  body: { flex: 1, minHeight: 0 },
}));
