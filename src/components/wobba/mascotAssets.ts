/** Written by scripts/mascots.mts. */

import blueIdle from '@/assets/wobba/blue/idle.webp';
import blueStill from '@/assets/wobba/blue/still.webp';
import blueTiny from '@/assets/wobba/blue/tiny.png';
import blueWaiting from '@/assets/wobba/blue/waiting.webp';
import blueWorking from '@/assets/wobba/blue/working.webp';
import brownIdle from '@/assets/wobba/brown/idle.webp';
import brownStill from '@/assets/wobba/brown/still.webp';
import brownTiny from '@/assets/wobba/brown/tiny.png';
import brownWaiting from '@/assets/wobba/brown/waiting.webp';
import brownWorking from '@/assets/wobba/brown/working.webp';
import greenIdle from '@/assets/wobba/green/idle.webp';
import greenStill from '@/assets/wobba/green/still.webp';
import greenTiny from '@/assets/wobba/green/tiny.png';
import greenWaiting from '@/assets/wobba/green/waiting.webp';
import greenWorking from '@/assets/wobba/green/working.webp';
import greyIdle from '@/assets/wobba/grey/idle.webp';
import greyStill from '@/assets/wobba/grey/still.webp';
import greyTiny from '@/assets/wobba/grey/tiny.png';
import greyWaiting from '@/assets/wobba/grey/waiting.webp';
import greyWorking from '@/assets/wobba/grey/working.webp';
import indigoIdle from '@/assets/wobba/indigo/idle.webp';
import indigoStill from '@/assets/wobba/indigo/still.webp';
import indigoTiny from '@/assets/wobba/indigo/tiny.png';
import indigoWaiting from '@/assets/wobba/indigo/waiting.webp';
import indigoWorking from '@/assets/wobba/indigo/working.webp';
import mintIdle from '@/assets/wobba/mint/idle.webp';
import mintStill from '@/assets/wobba/mint/still.webp';
import mintTiny from '@/assets/wobba/mint/tiny.png';
import mintWaiting from '@/assets/wobba/mint/waiting.webp';
import mintWorking from '@/assets/wobba/mint/working.webp';
import orangeIdle from '@/assets/wobba/orange/idle.webp';
import orangeStill from '@/assets/wobba/orange/still.webp';
import orangeTiny from '@/assets/wobba/orange/tiny.png';
import orangeWaiting from '@/assets/wobba/orange/waiting.webp';
import orangeWorking from '@/assets/wobba/orange/working.webp';
import pinkIdle from '@/assets/wobba/pink/idle.webp';
import pinkStill from '@/assets/wobba/pink/still.webp';
import pinkTiny from '@/assets/wobba/pink/tiny.png';
import pinkWaiting from '@/assets/wobba/pink/waiting.webp';
import pinkWorking from '@/assets/wobba/pink/working.webp';
import purpleIdle from '@/assets/wobba/purple/idle.webp';
import purpleStill from '@/assets/wobba/purple/still.webp';
import purpleTiny from '@/assets/wobba/purple/tiny.png';
import purpleWaiting from '@/assets/wobba/purple/waiting.webp';
import purpleWorking from '@/assets/wobba/purple/working.webp';
import redIdle from '@/assets/wobba/red/idle.webp';
import redStill from '@/assets/wobba/red/still.webp';
import redTiny from '@/assets/wobba/red/tiny.png';
import redWaiting from '@/assets/wobba/red/waiting.webp';
import redWorking from '@/assets/wobba/red/working.webp';
import tealIdle from '@/assets/wobba/teal/idle.webp';
import tealStill from '@/assets/wobba/teal/still.webp';
import tealTiny from '@/assets/wobba/teal/tiny.png';
import tealWaiting from '@/assets/wobba/teal/waiting.webp';
import tealWorking from '@/assets/wobba/teal/working.webp';
import yellowIdle from '@/assets/wobba/yellow/idle.webp';
import yellowStill from '@/assets/wobba/yellow/still.webp';
import yellowTiny from '@/assets/wobba/yellow/tiny.png';
import yellowWaiting from '@/assets/wobba/yellow/waiting.webp';
import yellowWorking from '@/assets/wobba/yellow/working.webp';
import type { WobbaMascotKind } from '@/sync/personas/avatarState';
import type { WobbaColorKey } from '@/sync/personas/wobbaColors';

export const WOBBA_MASCOT_ASSETS: Record<WobbaColorKey, Record<WobbaMascotKind, number | string>> = {
  blue: { working: blueWorking, idle: blueIdle, waiting: blueWaiting, still: blueStill, tiny: blueTiny },
  indigo: {
    working: indigoWorking,
    idle: indigoIdle,
    waiting: indigoWaiting,
    still: indigoStill,
    tiny: indigoTiny,
  },
  purple: {
    working: purpleWorking,
    idle: purpleIdle,
    waiting: purpleWaiting,
    still: purpleStill,
    tiny: purpleTiny,
  },
  pink: { working: pinkWorking, idle: pinkIdle, waiting: pinkWaiting, still: pinkStill, tiny: pinkTiny },
  red: { working: redWorking, idle: redIdle, waiting: redWaiting, still: redStill, tiny: redTiny },
  orange: {
    working: orangeWorking,
    idle: orangeIdle,
    waiting: orangeWaiting,
    still: orangeStill,
    tiny: orangeTiny,
  },
  yellow: {
    working: yellowWorking,
    idle: yellowIdle,
    waiting: yellowWaiting,
    still: yellowStill,
    tiny: yellowTiny,
  },
  green: {
    working: greenWorking,
    idle: greenIdle,
    waiting: greenWaiting,
    still: greenStill,
    tiny: greenTiny,
  },
  mint: { working: mintWorking, idle: mintIdle, waiting: mintWaiting, still: mintStill, tiny: mintTiny },
  teal: { working: tealWorking, idle: tealIdle, waiting: tealWaiting, still: tealStill, tiny: tealTiny },
  brown: {
    working: brownWorking,
    idle: brownIdle,
    waiting: brownWaiting,
    still: brownStill,
    tiny: brownTiny,
  },
  grey: { working: greyWorking, idle: greyIdle, waiting: greyWaiting, still: greyStill, tiny: greyTiny },
};
