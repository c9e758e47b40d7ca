import { useLocalSearchParams } from 'expo-router';
import { ThreadSessionPage } from '../page/ThreadSessionPage';

/** A conversation in a tab of the desktop's browser pane. */
export function PaneSessionScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ThreadSessionPage key={id} id={id} presentation="pane" />;
}
