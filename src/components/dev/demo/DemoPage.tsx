/** A complete conversation that can be tried without an account, a server or a machine. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChatHeaderView } from '@/components/chat/ChatHeaderView';
import { ChatList } from '@/components/chat/list/ChatList';
import { AgentContentView } from '@/components/conversation/AgentContentView';
import { goBackOrHome } from '@/components/conversation/header/goBackOrHome';
import { Deferred } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { WobbaGlassTopInsetContext } from '@/components/wobba/glassTopInset';
import { PRODUCT_NAME } from '@/config/branding';
import { isRunningOnMac } from '@/hooks/useDeviceClass';
import { useSession } from '@/sync/store/sessionHooks';
import { useSessionMessages } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ThreadChatInput } from '../thread/ThreadChatInput';
import { ThreadEmptyState } from '../thread/ThreadEmptyState';
import { isChatListE2EFixture } from './chatListE2EFixture';
import { useDemoSession } from './useDemoSession';

const BANNER_HEIGHT = 30;

export function DemoPage() {
  const { status, ink } = useUnistyles().theme.colors;
  const { sendMessage, sessionId } = useDemoSession();
  const session = useSession(sessionId);
  const { messages } = useSessionMessages(sessionId);
  const [text, setText] = useState('');

  const send = () => {
    if (!text.trim()) return;
    setText('');
    sendMessage(text);
  };

  return (
    <View style={styles.page} testID="demo-page">
      <ChatHeaderView title={PRODUCT_NAME} subtitle={t('demo.subtitle')} onBackPress={goBackOrHome} />
      <View style={styles.banner}>
        <Text numberOfLines={1} style={styles.bannerText}>
          {t('demo.banner')}
        </Text>
      </View>
      <View style={[styles.body, isRunningOnMac() && styles.aboveWindowEdge]}>
        <AgentContentView
          content={
            session && messages.length > 0 ? (
              <Deferred>
                <View
                  style={styles.body}
                  testID={isChatListE2EFixture() ? 'chatlist-e2e-fixture' : undefined}
                >
                  {/* On this page the header is above the list, and doesn't cover it. */}
                  <WobbaGlassTopInsetContext value={0}>
                    <ChatList session={session} />
                  </WobbaGlassTopInsetContext>
                </View>
              </Deferred>
            ) : (
              <ScrollView contentContainerStyle={styles.empty}>
                <ThreadEmptyState
                  name={PRODUCT_NAME}
                  description={t('demo.emptyDescription')}
                  avatarId="default"
                />
              </ScrollView>
            )
          }
          input={
            <ThreadChatInput
              value={text}
              placeholder={t('demo.inputPlaceholder')}
              onChangeText={setText}
              onSend={send}
              connectionStatus={{
                text: t('demo.modeLabel'),
                color: ink.status.connected,
                dotColor: status.connected,
              }}
            />
          }
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.chat.backdrop },
  banner: {
    height: BANNER_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[4],
    backgroundColor: theme.colors.button.primary.background,
  },
  bannerText: { ...ui.type.label, ...semiBoldText(), color: theme.colors.button.primary.tint },
  body: { flex: 1, minHeight: 0 },
  aboveWindowEdge: { paddingBottom: ui.space[8] },
  empty: { flexGrow: 1 },
}));
