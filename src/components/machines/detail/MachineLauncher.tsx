/** Starts a conversation in a folder of the machine, which the user types or chooses from those used before. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { MultiTextInput, type MultiTextInputHandle } from '@/components/ui/MultiTextInput';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { formatPathRelativeToHome } from '@/utils/paths';

const FEW_PATHS = 5;
const FIELD_MAX_HEIGHT = 76;

export function MachineLauncher({
  paths,
  homeDir,
  isReachable,
  starting,
  onStart,
}: {
  paths: readonly string[];
  homeDir: string;
  isReachable: boolean;
  starting: boolean;
  onStart: (path: string) => void;
}) {
  const { colors } = useUnistyles().theme;
  const [text, setText] = useState('');
  const [showsAll, setShowsAll] = useState(false);
  const field = useRef<MultiTextInputHandle>(null);
  const wanted = text.trim();

  const choose = (path: string) => {
    field.current?.setTextAndSelection(path, { start: path.length, end: path.length });
    field.current?.focus();
  };

  return (
    <>
      {!isReachable && (
        <ItemGroup testID="machine-offline">
          <Item title={t('machine.offlineUnableToSpawn')} subtitle={t('machine.offlineHelp')} />
        </ItemGroup>
      )}
      <ItemGroup title={t('machine.launchNewSessionInDirectory')}>
        <View style={[styles.field, !isReachable && styles.dimmed]}>
          <View style={styles.path}>
            <MultiTextInput
              ref={field}
              value={text}
              onChangeText={setText}
              placeholder={t('i18nOther.customPath')}
              maxHeight={FIELD_MAX_HEIGHT}
              paddingTop={ui.space[2]}
              paddingBottom={ui.space[2]}
              paddingLeft={ui.space[3]}
              paddingRight={ui.space[3]}
              testID="machine-path"
            />
          </View>
          <Button
            iconOnly
            size="compact"
            accessibilityLabel={t('machine.launchNewSessionInDirectory')}
            leading={<Icon name="play" size={ui.space[4]} color={colors.accent.on} />}
            disabled={!wanted || !isReachable}
            loading={starting}
            onPress={() => onStart(wanted)}
            style={styles.start}
            testID="machine-start-session"
          />
        </View>
        {(showsAll ? paths : paths.slice(0, FEW_PATHS)).map((path) => {
          const shown = formatPathRelativeToHome(path, homeDir);
          return (
            <Item
              key={path}
              title={shown}
              titleLines={1}
              icon={<Icon name="folder-outline" size={ui.space[5]} color={colors.textSecondary} />}
              selected={shown === wanted}
              style={shown === wanted && styles.selected}
              disabled={!isReachable}
              showChevron={false}
              onPress={() => choose(shown)}
              testID="machine-known-path"
            />
          );
        })}
        {paths.length > FEW_PATHS && (
          <Item
            title={
              showsAll ? t('machineLauncher.showLess') : t('machineLauncher.showAll', { count: paths.length })
            }
            titleStyle={styles.more}
            showChevron={false}
            style={!isReachable && styles.dimmed}
            onPress={() => setShowsAll(!showsAll)}
            testID="machine-all-paths"
          />
        )}
      </ItemGroup>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  dimmed: { opacity: 0.5 },
  field: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    margin: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.input.background,
  },
  path: { flex: 1 },
  start: { margin: ui.space[1] },
  selected: { backgroundColor: theme.colors.surfaceSelected },
  more: { textAlign: 'center', color: theme.colors.ink.accent.base },
}));
