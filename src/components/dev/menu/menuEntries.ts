/** The developer screens that are linked in the menu. */
import type { IconName } from '@/components/ui/icons/Icon';
import { devColors } from '../devColors';

export type DevMenuEntry = {
  title: string;
  subtitle: string;
  icon: IconName;
  /** Blue by default. */
  color?: string;
  path: `/dev/${string}` | '/demo';
};

export const devMenuEntries: readonly DevMenuEntry[] = [
  {
    title: 'Device Info',
    subtitle: 'Safe area insets and device parameters',
    icon: 'phone-portrait-outline',
    path: '/dev/device-info',
  },
  {
    title: 'Practice Devices',
    subtitle: 'Calls, remote control, agent boxes, purchases and shares without the real thing',
    icon: 'options-outline',
    path: '/dev/controls',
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

/** Screens with fixed data, for visual checks and test scripts. Many accept parameters in their address. */
export const fixtureEntries: readonly DevMenuEntry[] = [
  {
    title: 'Demo Conversation',
    subtitle: 'Canned replies, without an account or a machine',
    icon: 'chatbubble-ellipses-outline',
    path: '/demo',
  },
  {
    title: 'Conversation Screen',
    subtitle: 'Made-up messages without a machine behind them',
    icon: 'chatbox-outline',
    path: '/dev/status-detail-route',
  },
  {
    title: 'Older Pages',
    subtitle: 'The reader keeps the place when an older page arrives',
    icon: 'arrow-up',
    path: '/dev/load-older-anchor',
  },
  {
    title: 'Streaming Text',
    subtitle: 'How closely a list follows its end',
    icon: 'arrow-down',
    path: '/dev/stick-stream',
  },
  {
    title: 'Thread Open Bench',
    subtitle: 'Idle until a test driver starts it',
    icon: 'speedometer-outline',
    path: '/dev/thread-open-bench',
  },
  {
    title: 'Text Selection',
    subtitle: 'A long press selects text in messages',
    icon: 'text-outline',
    path: '/dev/long-press-select',
  },
  {
    title: 'Markdown Math',
    subtitle: 'Formulas in messages',
    icon: 'infinite-outline',
    path: '/dev/markdown-math',
  },
  {
    title: 'Tool Images',
    subtitle: 'Twelve large screenshots in one row',
    icon: 'film-outline',
    path: '/dev/tool-image-cap',
  },
  {
    title: 'Tool Image Thumbnails',
    subtitle: 'Screenshots that lie on a machine',
    icon: 'image-outline',
    path: '/dev/tool-image-thumbs',
  },
  {
    title: 'Progress: Deadlines',
    subtitle: 'Work items that are due or overdue',
    icon: 'alarm-outline',
    path: '/dev/progress-deadline',
  },
  {
    title: 'Progress: Groups',
    subtitle: 'Many work items in every state',
    icon: 'layers-outline',
    path: '/dev/progress-groups',
  },
  {
    title: 'Progress: Folders',
    subtitle: 'Work in many folders, with its filter',
    icon: 'folder-outline',
    path: '/dev/progress-repo-filter',
  },
  {
    title: 'Persona Drawer',
    subtitle: 'Personas with unread replies and open cards',
    icon: 'menu-outline',
    path: '/dev/wobba-drawer-unread',
  },
  {
    title: 'Personas at Work',
    subtitle: 'Faces while working, waiting and at rest',
    icon: 'people-outline',
    path: '/dev/wobba-list-working',
  },
  {
    title: 'Mascot',
    subtitle: 'Every state, color and size',
    icon: 'happy-outline',
    path: '/dev/wobba-mascot',
  },
];
