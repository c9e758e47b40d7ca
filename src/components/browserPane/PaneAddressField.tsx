/** The pane's address field. The suggestions below it are a native list of the desktop host. */
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { TextInput, type TextInputKeyPressEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { nativePointsToPhysical } from '@/platform/nativePoints';
import { onWindowStorageChange, windowStorage } from '@/platform/windowStorage';
import { navigateCefBrowserPane } from '@/sync/browserPane/addressCommit';
import {
  buildOmniboxSuggestions,
  hideOmniboxDropdown,
  type OmniboxSuggestion,
  recordOmniboxHistory,
  setOmniboxQueryState,
  showOmniboxDropdown,
} from '@/sync/browserPane/omnibox';
import { PANE_STORAGE_KEYS } from '@/sync/settings/windowRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { asJsonObject, parseJson } from '@/utils/json';
import { nextSuggestion } from './chromeModel';
import { paneWork } from './paneWork';

type Editing = {
  /** Null until something is typed. The field then still shows the page's address. */
  typed: string | null;
  suggestions: readonly OmniboxSuggestion[];
  selected: number;
};

const NOTHING_TYPED: Editing = { typed: null, suggestions: [], selected: -1 };

const ROW_HEIGHT = 36;
const LIST_PADDING = 8;
/** A press on the host's list takes the focus before the list reports the choice. */
const LEAVES_AFTER_MS = 150;

export function PaneAddressField({
  sessionId,
  address,
  ref,
}: {
  sessionId: string;
  address: string;
  ref: RefObject<TextInput | null>;
}) {
  const { colors } = useUnistyles().theme;
  const frame = useRef<View>(null);
  /** Null while the field isn't focused. */
  const [editing, setEditing] = useState<Editing | null>(null);
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  const text = editing?.typed ?? address;
  const suggestions = editing?.suggestions ?? [];

  const stay = () => clearTimeout(leaving.current);
  const focusAgain = () => {
    stay();
    ref.current?.focus();
  };
  useEffect(() => () => clearTimeout(leaving.current), []);

  const takeFocusBack = useEffectEvent(focusAgain);

  const goTo = (entered: string) => {
    const target = entered.trim();
    if (!target) return;
    paneWork(navigateCefBrowserPane(target));
    recordOmniboxHistory(target);
    setEditing(null);
    ref.current?.blur();
  };

  useEffect(() => {
    if (!editing || editing.suggestions.length === 0) {
      void hideOmniboxDropdown();
      return;
    }
    let isCurrent = true;
    setOmniboxQueryState(editing.typed ?? '', editing.selected);
    frame.current?.measureInWindow((x, y, width, height) => {
      // Enter right after the last letter has already hidden the list.
      if (!isCurrent) return;
      const physical = (points: number) => Math.round(nativePointsToPhysical(points));
      const listHeight = editing.suggestions.length * ROW_HEIGHT + LIST_PADDING;
      const rect = { x: physical(x), y: physical(y + height), w: physical(width), h: physical(listHeight) };
      void showOmniboxDropdown(rect).then(() => {
        if (isCurrent && isFocusOutsidePage()) takeFocusBack();
      });
    });
    return () => {
      isCurrent = false;
    };
  }, [editing]);
  useEffect(() => () => void hideOmniboxDropdown(), []);

  const handleChoice = useEffectEvent((choice: string | null) => {
    const { url } = asJsonObject(parseJson(choice));
    if (typeof url !== 'string') return;
    // Cleared, since choosing the same suggestion again would otherwise be no change, and fire no event.
    windowStorage.write(PANE_STORAGE_KEYS.omniboxNavigation, '');
    goTo(url);
  });
  useEffect(
    () =>
      onWindowStorageChange(
        ({ key, text }) => key === PANE_STORAGE_KEYS.omniboxNavigation && handleChoice(text),
      ),
    [],
  );

  const begin = () => {
    stay();
    if (editing) return;
    setEditing(NOTHING_TYPED);
    // Selects the text only now: after a later focus, the next letter would replace what was typed.
    const field: unknown = ref.current;
    if (field instanceof HTMLInputElement) field.select();
  };
  const leave = () => {
    stay();
    // A new tab takes the focus at once, and must not start with the text that was typed for another.
    if (!isFocusOutsidePage()) setEditing(null);
    else if (suggestions.length > 0) requestAnimationFrame(focusAgain);
    else leaving.current = setTimeout(() => setEditing(null), LEAVES_AFTER_MS);
  };

  const pressKey = (event: TextInputKeyPressEvent) => {
    const { key } = event.nativeEvent;
    if (!editing || suggestions.length === 0) return;
    if (key === 'Escape') setEditing({ ...editing, suggestions: [], selected: -1 });
    if (key !== 'ArrowDown' && key !== 'ArrowUp') return;
    event.preventDefault();
    setEditing({ ...editing, selected: nextSuggestion(key, editing.selected, suggestions.length) });
  };

  return (
    <View ref={frame} style={[styles.field, editing && styles.focused]}>
      <TextInput
        ref={ref}
        value={text}
        onChangeText={(typed) =>
          setEditing({ typed, suggestions: buildOmniboxSuggestions(typed, sessionId), selected: -1 })
        }
        onFocus={begin}
        onBlur={leave}
        onKeyPress={pressKey}
        onSubmitEditing={() => goTo(editing?.suggestions[editing.selected]?.url ?? text)}
        // `goTo` leaves the field by itself. After Enter on an empty one, the user types on.
        blurOnSubmit={false}
        placeholder={t('browser.addressPlaceholder')}
        placeholderTextColor={colors.textSecondary}
        accessibilityLabel={t('browser.addressPlaceholder')}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        inputMode="url"
        style={styles.input}
        testID="cef-pane-address-input"
      />
    </View>
  );
}

/**
 * Native views of the host take the focus from the window. Another field of this page only takes it when the user wants
 * that.
 */
function isFocusOutsidePage(): boolean {
  return !document.hasFocus();
}

const styles = StyleSheet.create((theme) => ({
  field: {
    flex: 1,
    minWidth: 0,
    height: 29,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.input.background,
  },
  focused: { borderColor: theme.colors.text, backgroundColor: theme.colors.surface },
  input: {
    ...ui.type.caption,
    flex: 1,
    paddingHorizontal: ui.space[3],
    color: theme.colors.text,
    _web: { outlineStyle: 'none' },
  },
}));
