/** Shows one of a load's four states: waiting, failed, empty or content. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { KeyedLoad } from '@/loading/useKeyedLoad';
import { ui } from '@/theme/sizeTokens';
import { CenteredNotice } from './CenteredNotice';
import { LoadErrorState } from './LoadErrorState';

export type LoadedViewProps<Data> = {
  /** What `useKeyedLoad` returns. Nothing shows while it has no key. */
  load: Omit<KeyedLoad<Data>, 'update'>;
  /** Shown under the spinner. */
  waitingText?: string;
  /** The title for a failure of unknown kind. */
  failureTitle?: string;
  /** Replaces the content once a load has found that there is none; mostly a `CenteredNotice`. */
  empty?: ReactNode;
  /** By default, an empty list counts as empty. */
  isEmpty?: (data: Data) => boolean;
  children: (data: Data) => ReactNode;
};

/**
 * The content stays mounted, with its state and scroll position, during a reload and under the banner of a
 * failed one.
 */
export function LoadedView<Data>({
  load: { data, error, loading, loadedOnce, reload },
  waitingText,
  failureTitle,
  empty,
  isEmpty = isEmptyList,
  children,
}: LoadedViewProps<Data>) {
  const failure = { error, onRetry: reload, retrying: loading, humanMessage: failureTitle };

  if (data === undefined || isEmpty(data)) {
    if (error) return <LoadErrorState {...failure} />;
    if (!loadedOnce) return loading ? <CenteredNotice hint={waitingText} testID="load-waiting" /> : null;
    if (data === undefined || empty !== undefined) return empty;
  }
  return (
    <>
      {error && (
        <View style={styles.banner}>
          <LoadErrorState {...failure} variant="banner" />
        </View>
      )}
      {children(data)}
    </>
  );
}

function isEmptyList(data: unknown): boolean {
  return Array.isArray(data) && data.length === 0;
}

const styles = StyleSheet.create({
  banner: { marginBottom: ui.space[3] },
});
