/** What a working agent is said to be doing: in English each session has a playful word of its own. */
import { t } from '@/text';

/** The order decides which word a session gets. */
const BUSY_WORDS = `
  accomplishing actioning actualizing baking booping brewing calculating cerebrating channelling churning
  clauding coalescing cogitating computing combobulating concocting conjuring considering contemplating
  cooking crafting creating crunching deciphering deliberating determining discombobulating divining doing
  effecting elucidating enchanting envisioning finagling flibbertigibbeting forging forming frolicking
  generating germinating hatching herding honking ideating imagining incubating inferring manifesting
  marinating meandering moseying mulling mustering musing noodling percolating perusing philosophising
  pontificating pondering processing puttering puzzling reticulating ruminating scheming schlepping
  shimmying simmering smooshing spelunking spinning stewing sussing synthesizing thinking tinkering
  transmuting unfurling unravelling vibing wandering whirring wibbling wizarding working wrangling
`
  .trim()
  .split(/\s+/);

/** `n` is any whole number from 0 up. */
export function busyStatusWord(language: string, n: number): string {
  const word = language === 'en' ? BUSY_WORDS[n % BUSY_WORDS.length] : undefined;
  return word ? `${word}…` : t('status.working');
}

export function sessionBusyWord(language: string, sessionId: string | undefined): string {
  return busyStatusWord(language, Math.abs(hashText(sessionId ?? '')));
}

/** 32 bits, signed. */
function hashText(text: string): number {
  let hash = 0;
  for (let index = 0; index < text.length; index += 1) {
    hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  }
  return hash;
}
