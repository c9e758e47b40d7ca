import { router } from 'expo-router';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GrowingTextInput } from '@/components/ui/GrowingTextInput';
import { KeyboardAvoidingView } from '@/components/ui/KeyboardAvoidingView';
import { useBannersBottom } from '@/components/ui/layout/bannersBottom';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { useHeaderHeight } from '@/hooks/useDeviceClass';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { addTodo } from '@/sync/todos/todoOps';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

export function ZenAdd() {
  const { top, bottom } = useSafeAreaInsets();
  // The field begins below a banner, such as that of a lost connection.
  const underBanner = useBannersBottom() - top - useHeaderHeight();
  const { placeholder } = useUnistyles().theme.colors.input;
  const signedIn = useIsSignedIn();
  const [title, setTitle] = useState('');
  // The return key may be pressed again before the screen has closed.
  const isAdded = useRef(false);

  const add = () => {
    const text = title.trim();
    if (!text || !signedIn || isAdded.current) return;
    isAdded.current = true;
    // The list shows the new todo at once. Saving it may take long without a connection.
    void addTodo(text);
    // After a reload, only the home lies beneath this page.
    router.dismissTo('/zen');
  };

  return (
    <KeyboardAvoidingView behavior="height" style={styles.page} testID="screen-zen-new">
      <View
        style={[
          contentColumnStyle(),
          styles.content,
          { paddingTop: Math.max(0, underBanner) + ui.space[4], paddingBottom: bottom + ui.space[5] },
        ]}
      >
        <GrowingTextInput
          value={title}
          onChangeText={setTitle}
          onSubmitEditing={add}
          // Enter would also leave the field, and what is typed next would be lost.
          onKeyPress={(event) => {
            if (event.nativeEvent.key === 'Enter' && !title.trim()) event.preventDefault();
          }}
          placeholder={t('i18nAuth.taskPlaceholder')}
          placeholderTextColor={placeholder}
          accessibilityLabel={t('i18nAuth.taskPlaceholder')}
          autoFocus
          blurOnSubmit
          returnKeyType="done"
          style={styles.input}
          testID="zen-new-title"
        />
      </View>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: { flex: 1, padding: ui.space[4] },
  input: {
    ...Typography.default(),
    fontSize: 18,
    lineHeight: 24,
    // A title that is longer than the screen scrolls.
    flexShrink: 1,
    paddingVertical: ui.space[3],
    borderBottomWidth: 1,
    borderBottomColor: theme.colors.divider,
    color: theme.colors.text,
    // The caret shows the focus. Without this, browsers draw their own outline, whatever its width.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
}));
