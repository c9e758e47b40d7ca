// The order is the start-up order: each import does its work before the next one begins.
import '@/theme/themeBootstrap';
import '@/platform/runtimeSupport';
import '@/track/installCrashCapture';
// What the first screen needs comes with the first bundle, or a browser would fetch one layer after the other.
import '@/app/_layout';
import '@/app/(app)/_layout';
import '@/app/(app)/index';
import 'expo-router/entry';
