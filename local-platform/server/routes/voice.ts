/** Dictation without a stream: recorded clips, and the correction of dictated text. */
import { z } from 'zod';
import { checked, json, Refusal, type Route } from '../http';
import { mp3Text, wavText } from '../soundMeter';

const ClipSchema = z.object({
  audio: z.base64(),
  format: z.enum(['mp3', 'wav']),
  sampleRate: z.int(),
  polish: z.boolean(),
});
const DraftSchema = z.object({ text: z.string() });

/**
 * Takes a comma and spaces after the filler along, so 'Um, hello' becomes 'hello'. The word
 * boundaries leave 'umbrella' whole.
 */
const FILLERS = /\b(?:u+m+|u+h+|e+r+m*)\b,?\s*/gi;

export const voiceRoutes: Route[] = [
  // This platform has no external speech service.
  { method: 'POST', path: '/v1/voice/token', signedIn: () => json({ allowed: false }) },
  {
    method: 'POST',
    path: '/v1/voice/transcribe',
    signedIn: ({ body }) => {
      const { audio, format } = checked(ClipSchema, body);
      const file = Buffer.from(audio, 'base64');
      const text = format === 'mp3' ? mp3Text(file) : wavText(file);
      // Only null means that the file couldn't be read as the stated format. An empty text passes
      // as a result.
      if (text === null) throw new Refusal(400, { error: `This is no ${format} file` });
      return json({ text, model: 'sound-meter', elapsedMs: 0 });
    },
  },
  {
    method: 'POST',
    path: '/v1/voice/rewrite',
    signedIn: ({ body }) => {
      const { text } = checked(DraftSchema, body);
      // A filler at the end leaves the space before it, which `trim` removes: 'Yes um' becomes
      // 'Yes'.
      return json({ text: text.replace(FILLERS, '').trim(), model: 'filler-remover', elapsedMs: 0 });
    },
  },
];
