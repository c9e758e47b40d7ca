import { fetch } from 'expo/fetch';
import type { StreamingFetch } from './streamingFetch';

export type { StreamingFetch };

export const streamingFetch: StreamingFetch = fetch;
