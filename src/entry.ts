// The order is the start-up order: each import does its work before the next one begins.
import '@/theme/themeBootstrap';
import '@/platform/runtimeSupport';
import '@/track/installCrashCapture';
import 'expo-router/entry';
