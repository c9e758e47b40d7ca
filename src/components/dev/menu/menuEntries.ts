/** The developer screens that the menu lists as demos. All others are opened by their address. */
import type { IconName } from '@/components/ui/icons/Icon';
import { devColors } from '../devColors';

/**
 * One row of the menu. The screen passes the texts and the icon to an `Item`, and a press pushes
 * `path` onto the router.
 */
type DevMenuEntry = {
  title: string;
  subtitle: string;
  icon: IconName;
  /** Blue by default. */
  color?: string;
  /**
   * The type only enforces the prefix. That a screen exists is checked by a test, which lists the
   * files directly inside the `dev` route folder: '/dev/tools2' needs `tools2.tsx` there. The
   * listing doesn't descend into folders, so a nested path such as '/dev/a/b' would fail that
   * test.
   */
  path: `/dev/${string}`;
};

/**
 * The menu shows the entries in this order. Each path must occur once, since it is the React key
 * of the row and the source of its test ID. Renaming a path therefore changes the test ID as well:
 * '/dev/colors' is found as 'dev-colors'. A new entry needs its screen file in the same change,
 * while a screen without an entry here is allowed and passes the test.
 */
export const devMenuEntries: readonly DevMenuEntry[] = [
  {
    title: 'Device Info',
    subtitle: 'Safe area insets and device parameters',
    icon: 'phone-portrait-outline',
    path: '/dev/device-info',
  },
  {
    title: 'List Components',
    subtitle: 'Demo of Item, ItemGroup, and ItemList',
    icon: 'list-outline',
    path: '/dev/list-demo',
  },
  { title: 'Typography', subtitle: 'All typography styles', icon: 'text-outline', path: '/dev/typography' },
  {
    title: 'Colors',
    subtitle: 'Color palette and themes',
    icon: 'color-palette-outline',
    path: '/dev/colors',
  },
  {
    title: 'Inline UI',
    subtitle: 'Generative ```ui / ```html-widget blocks',
    icon: 'sparkles-outline',
    path: '/dev/inline-ui',
  },
  {
    title: 'Message Demos',
    subtitle: 'Various message types and components',
    icon: 'chatbubbles-outline',
    path: '/dev/messages-demo',
  },
  {
    title: 'Inverted List Test',
    subtitle: 'Test an inverted list together with the keyboard',
    icon: 'swap-vertical-outline',
    path: '/dev/inverted-list',
  },
  {
    title: 'Tool Views',
    subtitle: 'Tool call visualization components',
    icon: 'construct-outline',
    path: '/dev/tools2',
  },
  {
    title: 'Shimmer View',
    subtitle: 'Shimmer loading effects with masks',
    icon: 'sparkles-outline',
    path: '/dev/shimmer-demo',
  },
  {
    title: 'Multi Text Input',
    subtitle: 'Auto-growing multiline text input',
    icon: 'create-outline',
    path: '/dev/multi-text-input',
  },
  {
    title: 'Input Styles',
    subtitle: '10+ different input field style variants',
    icon: 'color-palette-outline',
    path: '/dev/input-styles',
  },
  {
    title: 'Modal System',
    subtitle: 'Alert, confirm, and custom modals',
    icon: 'albums-outline',
    path: '/dev/modal-demo',
  },
  {
    title: 'Unit Tests',
    subtitle: 'Run tests in the app environment',
    icon: 'flask-outline',
    color: devColors.green,
    path: '/dev/tests',
  },
  {
    title: 'Unistyles Demo',
    subtitle: 'Features and capabilities of React Native Unistyles',
    icon: 'brush-outline',
    color: devColors.coral,
    path: '/dev/style-runtime-demo',
  },
  {
    title: 'QR Code Test',
    subtitle: 'Test QR code generation with different parameters',
    icon: 'qr-code-outline',
    path: '/dev/qr-test',
  },
  {
    title: 'Todo Demo',
    subtitle: 'To-do list with inline editing and reordering',
    icon: 'checkbox-outline',
    color: devColors.green,
    path: '/dev/todo-demo',
  },
  {
    title: 'Incoming Call Demo',
    subtitle: '本地模拟来电、通话中通知、贴耳熄屏',
    icon: 'call-outline',
    color: devColors.green,
    path: '/dev/incoming-call-demo',
  },
];
