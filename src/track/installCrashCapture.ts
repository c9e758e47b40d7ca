/** Imported by the app's entry for its effect, before anything that may crash. */
import { installNativeCrashCapture } from './nativeCrashCapture';

installNativeCrashCapture();
