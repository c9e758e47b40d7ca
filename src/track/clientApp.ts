import { platformName } from '@/platform/runningApp';
import type { ClientApp } from './clientEvents';

/** What telemetry says about the running app. A browser page has no native version and names no system. */
export const clientApp: ClientApp = { version: '?', build: '?', platform: platformName(), os: '' };
