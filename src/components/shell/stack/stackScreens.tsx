/**
 * The screens of the navigation stack by the names of their route files, each with the options that differ
 * from the stack's own. Screens without such options are listed too, so that a test can find a misnamed route
 * file.
 */
import { type NativeStackNavigationOptions, router } from 'expo-router';
import { NAV_ROUTE_KINDS, navRouteOptions } from '@/components/navigation/navRouteKinds';
import { Button } from '@/components/ui/Button';
import { createDrillDownHeader } from '@/components/ui/header/createHeader';
import { t } from '@/text';

/**
 * Builds a new map at each call, with most titles translated on the spot. The keys must equal the
 * route names exactly, since AppStack looks them up by `route.name`; a misspelt key has no effect
 * on the screen, which then shows the stack's defaults. `split` changes two groups of entries: the
 * conversations, and the panels and sheets that navRouteOptions describes. For example,
 * 'session/[id]/details' is a panel: with `split` it is a transparent modal without a header,
 * otherwise an ordinary screen with the default animation.
 */
export function stackScreens(split: boolean): ReadonlyMap<string, NativeStackNavigationOptions> {
  // Several entries share this very object, as they do the three below, so changing it for one
  // screen would change it for the others. Entries that need more spread it into an object of
  // their own.
  const hidden: NativeStackNavigationOptions = { headerShown: false };
  // Also turns off the swipe that goes back, so these screens are left only by other means, such
  // as their own controls.
  const hiddenWithoutGesture: NativeStackNavigationOptions = { headerShown: false, gestureEnabled: false };
  // If only one screen is visible at a time, one conversation replaces another, without a slide or a swipe.
  const conversation: NativeStackNavigationOptions = split
    ? hidden
    : { ...hiddenWithoutGesture, animation: 'none' };
  // Replaces only the `header` of the stack's defaults. The colours and the title style set there
  // still reach this header, because the options are merged key by key.
  const drillDown: NativeStackNavigationOptions = { header: createDrillDownHeader };

  // The order matters only for a name that occurs twice, where the later entry wins. An entry
  // below the spread of NAV_ROUTE_KINDS would therefore override the options of a panel or sheet
  // with the same name, while AppStack would still treat the route as one.
  return new Map([
    ['index', hidden],
    // The sign-in draws its own header, with a back button.
    ['login', hidden],
    ['server', {}],
    ['oauth/callback', hidden],
    ['restore/index', { ...hidden, title: t('i18nAuth.restore') }],
    ['restore/manual', { ...hidden, title: t('i18nAuth.restore') }],
    ['terminal/index', { title: t('navigation.connectTerminal') }],
    ['terminal/connect', { title: t('navigation.connectTerminal') }],
    ['changelog', { title: t('navigation.whatsNew') }],
    // The layout of the settings adds the header.
    ['settings', {}],

    ['session/[id]', conversation],
    ['pane/session/[id]', hidden],
    ['session/[id]/message/[messageId]', { ...drillDown, title: t('common.message') }],
    ['session/[id]/info', drillDown],
    ['session/[id]/files', { ...drillDown, title: t('common.files') }],
    ['session/[id]/file', { ...drillDown, title: t('common.fileViewer') }],
    ['session/[id]/products', { title: t('i18nSession.products') }],
    ['session/search', hidden],
    ['session/recent', { title: t('sessionHistory.title') }],
    ['file-preview', { ...drillDown, title: t('common.fileViewer') }],
    ...[...NAV_ROUTE_KINDS].map(([name, kind]) => [name, navRouteOptions(kind, split)] as const),

    ['wobba/[id]/ideas', hidden],
    ['wobba/[id]/index', conversation],
    ['wobba/[id]/thread/[threadId]', conversation],
    ['ideas', hidden],
    ['calls/index', hidden],
    ['calls/[contactId]', hidden],
    ['interact', hidden],

    ['agent/index', { title: t('agent.title') }],
    ['agent/[id]', { title: t('agent.detailTitle') }],
    ['skills', hidden],
    ['plugin-page/[slug]/[entryId]', hidden],
    [
      'public-plugin-page',
      {
        // The title is read when the screen opens, since its text loads later than the home.
        get title() {
          // AppStack spreads the entry into the screen's options, which runs this getter and
          // copies the text as a plain value. That happens for this route alone, whereas a plain
          // `title` would already be translated while the map is built.
          return t('plugins.pageTitle');
        },
      },
    ],
    ['inbox/index', hidden],
    ['inbox/sources', {}],
    ['machine/[id]', {}],
    ['remote/[machineId]', hiddenWithoutGesture],
    ['remote-control', hidden],
    ['share', hiddenWithoutGesture],
    ['quick-ask', hiddenWithoutGesture],

    ['friends/index', { title: t('navigation.friends'), headerRight: () => <AddFriendButton /> }],
    [
      'friends/search',
      {
        // A getter for the same reason as the one above. Spreading this object into another one
        // here, as other entries do with `hidden`, would run it at once and lose the delay.
        get title() {
          return t('friends.addFriend');
        },
      },
    ],
    ['user/[id]', {}],
    ['zen/index', hidden],
    ['zen/new', { title: t('i18nAuth.newTask'), headerBackTitle: t('common.cancel'), presentation: 'modal' }],
    ['zen/view', { title: t('i18nAuth.taskDetails'), presentation: 'modal' }],

    ['demo', hidden],
    ['dev/index', { title: 'Developer Tools' }],
    ['dev/app-constants', { title: 'Expo Constants' }],
    ['dev/bubble-layout', { title: 'Bubble Layout' }],
    ['dev/colors', { title: 'Colors' }],
    ['dev/controls', { title: 'Practice Devices' }],
    ['dev/device-info', { title: 'Device Info' }],
    ['dev/incoming-call-demo', { title: 'Incoming Call Demo' }],
    ['dev/inline-ui', { title: 'Inline UI' }],
    ['dev/input-styles', { title: 'Input Styles' }],
    ['dev/inverted-list', { title: 'Inverted List Test' }],
    ['dev/list-demo', { title: 'List Components Demo' }],
    ['dev/load-older-anchor', { title: 'Older Pages' }],
    ['dev/logs', { title: 'Logs' }],
    ['dev/long-press-select', { title: 'Text Selection' }],
    ['dev/markdown-math', { title: 'Markdown Math' }],
    ['dev/messages-demo', { title: 'Message Demos' }],
    ['dev/modal-demo', { title: 'Modal System' }],
    ['dev/multi-text-input', { title: 'Multi Text Input' }],
    ['dev/progress-deadline', { title: 'Progress: Deadlines' }],
    ['dev/progress-groups', { title: 'Progress: Groups' }],
    ['dev/progress-repo-filter', { title: 'Progress: Folders' }],
    ['dev/qr-test', { title: 'QR Code Test' }],
    ['dev/share-bubble', { title: 'Shared Messages' }],
    ['dev/share-confirm', { title: 'Share Confirmation' }],
    ['dev/shimmer-demo', { title: 'Shimmer View Demo' }],
    ['dev/status-detail-route', { title: 'Conversation Screen' }],
    ['dev/stick-stream', { title: 'Streaming Text' }],
    ['dev/style-runtime-demo', { title: 'Unistyles Demo' }],
    ['dev/tests', { title: 'Unit Tests' }],
    ['dev/thread-open-bench', { title: 'Thread Open Bench' }],
    ['dev/todo-demo', { title: 'Todo Demo' }],
    ['dev/tool-image-cap', { title: 'Tool Images' }],
    ['dev/tool-image-thumbs', { title: 'Tool Image Thumbnails' }],
    ['dev/tools2', { title: 'Tool Views Demo' }],
    ['dev/typography', { title: 'Typography' }],
    ['dev/wobba-drawer-unread', { title: 'Persona Drawer' }],
    ['dev/wobba-list-working', { title: 'Personas at Work' }],
    ['dev/wobba-mascot', { title: 'Mascot' }],
  ]);
}

/**
 * As a component, it translates its label only when the header is rendered, not when the map is
 * built. This matters because the label is the same text as the title of 'friends/search', which
 * is also read late. Pressing the button pushes that screen, so Back returns to the list of
 * friends.
 */
function AddFriendButton() {
  return (
    <Button
      label={t('friends.addFriend')}
      variant="ghost"
      size="compact"
      focusVisibleRing
      onPress={() => router.push('/friends/search')}
    />
  );
}
