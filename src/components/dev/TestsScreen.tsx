/**
 * Runs the tests that need a device's own services, and shows the results. A new suite is a file in `tests/` that this
 * screen imports.
 */
import { useReducer } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldMono, Typography } from '@/theme/typography';
import { devColors } from './devColors';
import { NO_TEST_RUN, testRunReducer, testTotals } from './testRunState';
import './tests/keyDerivationSuite';
import './tests/aesSuite';
import { type CaseResult, type SuiteResult, testRunner } from './tests/testRunner';

export function TestsScreen() {
  const [{ running, results }, dispatch] = useReducer(testRunReducer, NO_TEST_RUN);
  const suites = testRunner.getSuites();

  const runAll = async () => {
    dispatch({ type: 'allStarted' });
    dispatch({ type: 'ended', results: await testRunner.runAll() });
  };
  const runSuite = async (name: string) => {
    dispatch({ type: 'suiteStarted' });
    const result = await testRunner.runSuite(name);
    dispatch({ type: 'ended', results: result ? [result] : [] });
  };

  return (
    <ItemList testID="tests-page">
      {results.length > 0 && <Summary results={results} />}
      <ItemGroup title="Actions">
        <Item
          title="Run All Tests"
          subtitle={`${suites.length} test suites available`}
          icon={<Icon name="play-circle" color={devColors.green} />}
          loading={running}
          onPress={() => void runAll()}
          testID="tests-run-all"
        />
      </ItemGroup>
      <ItemGroup title="Test Suites">
        {suites.map((name) => (
          <SuiteRow
            key={name}
            name={name}
            result={results.find((result) => result.name === name)}
            running={running}
            onPress={() => void runSuite(name)}
          />
        ))}
      </ItemGroup>
      {results.map(({ name, tests }) => (
        <ItemGroup key={name} title={`${name} Results`}>
          {tests.map((test) => (
            <CaseRow key={test.name} {...test} />
          ))}
        </ItemGroup>
      ))}
      {running && (
        <View style={styles.running}>
          <ActivityIndicator size="large" color={devColors.blue} />
          <Text>Running tests...</Text>
        </View>
      )}
    </ItemList>
  );
}

function Summary({ results }: { results: readonly SuiteResult[] }) {
  const { total, passed, failed } = testTotals(results.flatMap(({ tests }) => tests));
  return (
    <View style={styles.summary} testID="tests-summary">
      <Figure label="Total Tests" value={total} />
      <Figure label="Passed" value={passed} color={devColors.green} />
      <Figure label="Failed" value={failed} color={failed > 0 ? devColors.red : devColors.grey} />
    </View>
  );
}

function Figure({ label, value, color }: { label: string; value: number; color?: string }) {
  return (
    <View style={styles.figure}>
      <Text style={[styles.number, color && { color }]}>{value}</Text>
      <Text style={styles.label}>{label}</Text>
    </View>
  );
}

type SuiteRowProps = {
  name: string;
  result: SuiteResult | undefined;
  running: boolean;
  onPress: () => void;
};

function SuiteRow({ name, result, running, onPress }: SuiteRowProps) {
  const totals = result && testTotals(result.tests);
  return (
    <Item
      title={name}
      subtitle={totals ? `${totals.passed}/${totals.total} tests passed` : 'Not run'}
      icon={<Mark passed={totals && totals.failed === 0} />}
      loading={running}
      onPress={onPress}
      testID={`tests-suite-${name.toLowerCase().replaceAll(' ', '-')}`}
    />
  );
}

function CaseRow({ name, passed, duration, error }: CaseResult) {
  return (
    <View>
      <Item
        title={name}
        subtitle={`${duration}ms`}
        subtitleStyle={styles.duration}
        icon={<Mark passed={passed} />}
      />
      {error && (
        <View style={styles.error}>
          <Text selectable style={[styles.message, { color: devColors.red }]}>
            {error.message}
          </Text>
          {!!error.stack && (
            <Text selectable style={styles.stack}>
              {error.stack}
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

/** Undefined means that it hasn't run. */
function Mark({ passed }: { passed: boolean | undefined }) {
  const [name, color]: [IconName, string] =
    passed === undefined
      ? ['ellipse-outline', devColors.grey]
      : passed
        ? ['checkmark-circle', devColors.green]
        : ['close-circle', devColors.red];
  return <Icon name={name} color={color} />;
}

const styles = StyleSheet.create((theme) => ({
  summary: {
    flexDirection: 'row',
    alignSelf: 'center',
    width: '100%',
    maxWidth: layout.maxWidth,
    paddingTop: ui.space[6],
    paddingHorizontal: ui.space[4],
  },
  figure: { flex: 1, alignItems: 'center' },
  number: { fontSize: 32, lineHeight: 40, ...semiBoldMono(), color: theme.colors.text },
  label: { ...ui.type.secondary, color: theme.colors.textSecondary },
  duration: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  error: { gap: ui.space[2], paddingBottom: ui.space[4], paddingHorizontal: ui.space[4] },
  message: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.text },
  stack: { fontSize: 10, lineHeight: 14, ...Typography.mono(), color: theme.colors.textSecondary },
  running: { alignItems: 'center', gap: ui.space[3], padding: ui.space[8] },
}));
