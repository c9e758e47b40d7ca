/** The search providers that a plugin adds: which one the machine's agents use, and the keys for them. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { SecretField } from '@/components/ui/SecretField';
import { Section } from '@/components/ui/SectionHeading';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import {
  clearSearchKey,
  listSearchBackends,
  type SearchProvider,
  saveSearchKey,
  setSearchBackend,
  testSearchBackend,
} from '@/sync/hostPlugins/searchBackends';
import { type TextKey, t } from '@/text';
import { isUnansweredChange } from '@/utils/rpcError';
import { pluginSectionStyles, SectionResult } from './PluginSection';

const AUTO = 'auto';
const DISABLED = 'disabled';

/** Runs one operation at a time, and shows its result. */
type Run = (operation: () => Promise<void>, doneKey: TextKey) => void;
type Result = { isDone: true; key: TextKey } | { isDone: false; text: string };

export function PluginSearchProviderPanel({ machineId, pluginId }: { machineId: string; pluginId: string }) {
  const list = useKeyedLoad(machineId, listSearchBackends);
  const { run: runAction, busy } = useAction();
  const [result, setResult] = useState<Result | null>(null);
  const providers = list.data?.providers.filter((provider) => provider.pluginId === pluginId);
  if (!list.data || !providers?.length) return null;
  const { selected, effective } = list.data;

  const run: Run = (operation, key) => {
    setResult(null);
    const changeAndRead = async () => {
      await operation();
      const changed = await listSearchBackends(machineId);
      list.update(() => changed);
    };
    void runAction(changeAndRead, {
      onDone: () => setResult({ isDone: true, key }),
      onFailure: (error, text) => {
        // The change may have been made all the same.
        if (isUnansweredChange(error)) void list.reload();
        setResult({
          isDone: false,
          text: error instanceof Error ? text : t('searchProvider.operationFailed'),
        });
      },
    });
  };

  return (
    <Section
      title={t('searchProvider.title')}
      hint={t('searchProvider.selectionHint', {
        selected,
        effective: effective ?? t('searchProvider.notReady'),
      })}
      testID={`plugin-search-${pluginId}`}
    >
      {providers.map((provider) => (
        <ProviderCard
          key={provider.id}
          machineId={machineId}
          provider={provider}
          isInUse={provider.id === effective}
          busy={busy}
          run={run}
        />
      ))}
      <View style={[pluginSectionStyles.buttons, pluginSectionStyles.start]}>
        <Button
          label={t('searchProvider.autoSelect')}
          variant="secondary"
          size="compact"
          disabled={busy}
          onPress={() => run(() => setSearchBackend(machineId, AUTO), 'searchProvider.autoRestored')}
          testID="search-auto"
        />
        <Button
          label={t('searchProvider.test')}
          variant="secondary"
          size="compact"
          disabled={busy || !effective || effective === DISABLED}
          onPress={() => run(() => testSearchBackend(machineId), 'searchProvider.testPassed')}
          testID="search-test"
        />
        <Button
          label={t('searchProvider.disable')}
          variant="secondary"
          size="compact"
          disabled={busy}
          onPress={() => run(() => setSearchBackend(machineId, DISABLED), 'searchProvider.disabled')}
          testID="search-disable"
        />
      </View>
      {result && (
        <SectionResult
          isDone={result.isDone}
          text={result.isDone ? t(result.key) : result.text}
          testID="search-result"
        />
      )}
    </Section>
  );
}

function ProviderCard({
  machineId,
  provider: { id, title, kind, available, supported, keyConfigured },
  isInUse,
  busy,
  run,
}: {
  machineId: string;
  provider: SearchProvider;
  isInUse: boolean;
  busy: boolean;
  run: Run;
}) {
  const [key, setKey] = useState('');
  const takesKey = supported && kind === 'byok';
  const missing = kind === 'managed' ? 'searchProvider.signInRequired' : 'searchProvider.keyRequired';
  const save = () => {
    if (busy || !key.trim()) return;
    const saveKey = async () => {
      await saveSearchKey(machineId, id, key);
      // The user may have started typing the next key.
      setKey((typed) => (typed === key ? '' : typed));
    };
    run(saveKey, 'searchProvider.keySaved');
  };
  return (
    <Surface tone="grouped" border style={pluginSectionStyles.card} testID={`search-provider-${id}`}>
      <View>
        <Text style={pluginSectionStyles.strong}>
          {title}
          {isInUse && t('searchProvider.inUse')}
        </Text>
        <Text style={pluginSectionStyles.note}>
          {t(available ? 'searchProvider.ready' : missing)}
          {!supported && t('searchProvider.unsupported')}
        </Text>
      </View>
      <Button
        label={t('searchProvider.use')}
        variant="secondary"
        size="compact"
        disabled={busy || !supported}
        onPress={() => run(() => setSearchBackend(machineId, id), 'searchProvider.switched')}
        style={styles.use}
        testID={`search-use-${id}`}
      />
      {takesKey && (
        <>
          <SecretField
            value={key}
            onChangeText={setKey}
            onSubmitEditing={save}
            placeholder={t(keyConfigured ? 'searchProvider.replaceKey' : 'searchProvider.enterKey')}
            testID={`search-key-${id}`}
          />
          <View style={[pluginSectionStyles.buttons, pluginSectionStyles.start]}>
            <Button
              label={t('searchProvider.saveKey')}
              variant="secondary"
              size="compact"
              disabled={busy || !key.trim()}
              onPress={save}
              testID={`search-key-save-${id}`}
            />
            {keyConfigured && (
              <Button
                label={t('searchProvider.removeKey')}
                variant="secondary"
                size="compact"
                disabled={busy}
                onPress={() => run(() => clearSearchKey(machineId, id), 'searchProvider.keyRemoved')}
                testID={`search-key-remove-${id}`}
              />
            )}
          </View>
        </>
      )}
    </Surface>
  );
}

const styles = StyleSheet.create({ use: { alignSelf: 'flex-start' } });
