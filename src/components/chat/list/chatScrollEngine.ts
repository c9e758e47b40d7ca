/** Moves one chat list through its transcript: to older pages, to the latest one, and to a row. */
import type { SessionMessages } from '@/sync/store/types';
import type { Sync } from '@/sync/sync';
import { jumpToLatestAction, jumpToLatestVisibilityTransition } from '@/sync/transcript/jumps/jumpToLatest';
import { type Clock, systemClock } from '@/utils/clock';
import {
  autoLoadOlderRearmDistancePx,
  initialAutoLoadOlderState,
  noteOlderPageRequested,
  observeAutoLoadOlderScroll,
  requestAutoLoadOlder,
} from '../scroll/autoLoadOlder';
import type { FoundWords } from '../scroll/foundWords';
import type { ReaderPlace } from '../scroll/readerPlace';
import { type CompleteMetrics, nativeTailDistancePx } from '../scroll/scrollMetrics';
import { type PageLoad, type ScrollSurface, START_REACHED_VIEWPORTS } from './scrollSurface';

/** Rows above the target may change their height for a while, which moves it. */
const JUMP_ATTEMPTS = 6;
const JUMP_RETRY_MS = 120;
const JUMP_HIGHLIGHT_MS = 4000;
/** By then, what was unfolded or folded has its final height. */
const UNFOLDED_AFTER_MS = 200;
/** The place is measured no more often than this while the reader scrolls. */
const PLACE_AFTER_MS = 150;
/** Until the list reports where it has scrolled to. */
const UNKNOWN_OFFSET = Number.POSITIVE_INFINITY;

export type ChatScrollPorts = Pick<Sync, 'loadOlderMessages' | 'loadNewerMessages' | 'loadLatestMessages'> & {
  transcript(): Pick<
    SessionMessages,
    'messages' | 'hasOlderMessages' | 'hasNewerMessages' | 'isLoadingOlder'
  >;
  /** Called only for changes, so that scrolling causes no render. */
  showFarFromTail(isFar: boolean): void;
  highlight(rowId: string | null): void;
  showLoadingNewer(isLoading: boolean): void;
};

export class ChatScrollEngine {
  private surface: ScrollSurface | null = null;
  private autoLoad = initialAutoLoadOlderState();
  private isFarFromTail = false;
  private cancelAttempt = () => {};
  private cancelFading = () => {};
  private isPlaceOutdated = false;
  /** The last load of newer messages, while it runs. */
  private endLoad: object | null = null;
  /** A load of newer messages that failed isn't repeated before the reader has been elsewhere. */
  private canLoadNewer = true;
  private isNearEnd = false;
  /** The reader has scrolled up from the end. Where newer messages are missing, only the newest page leads back to it. */
  private hasLeftTail = false;
  private width = 0;
  /**
   * Where the list has left its end by itself, to show the start of a long request. Null once the reader has scrolled up
   * from there, or to the end.
   */
  private requestOffset: number | null = null;

  constructor(
    private readonly sessionId: string,
    private readonly ports: ChatScrollPorts,
    private readonly clock: Clock = systemClock,
    private place: ReaderPlace | null = null,
  ) {}

  readonly attach = (surface: ScrollSurface | null): void => {
    this.surface = surface;
  };

  readonly moved = (metrics: CompleteMetrics): void => {
    const { offsetY, viewportHeight } = metrics;
    if (this.requestOffset === UNKNOWN_OFFSET) this.requestOffset = offsetY;
    else if (this.isFollowing() || offsetY < (this.requestOffset ?? 0)) this.requestOffset = null;
    this.noteWindowEnd(metrics);
    this.autoLoad = observeAutoLoadOlderScroll(this.autoLoad, { distanceFromStart: offsetY, viewportHeight });
    // A list that follows its end is on its way there: a fast stream or a glide must not make the button flicker.
    this.noteTailDistance(this.isFollowing() ? 0 : nativeTailDistancePx(metrics));
    if (this.isFollowing()) this.place = null;
    else this.notePlaceSoon();
  };

  /** Called when another row shows what the reader sees, in the same place and perhaps at the same height. */
  readonly rowsReplaced = (): void => {
    if (!this.isFollowing()) this.notePlaceSoon();
  };

  /** Where the reader is. Null if they follow the end. */
  readerPlace(): ReaderPlace | null {
    return this.isFollowing() ? null : this.place;
  }

  /** Called when the rows have rendered for another width of the list, which changes their heights. */
  readonly resized = (width: number): void => {
    this.width = width;
    const place = this.readerPlace();
    if (place) this.surface?.showPlace(place);
  };

  readonly startReached = (): void => {
    const { hasOlderMessages, isLoadingOlder } = this.ports.transcript();
    const { state, load } = requestAutoLoadOlder(this.autoLoad, {
      hasOlderMessages,
      isLoadingOlder,
      following: this.isFollowing(),
      now: this.clock.now(),
    });
    this.autoLoad = state;
    if (load) this.requestOlderPage();
  };

  /** Called when the reader presses the link, and for a jump to a message that is not among the rows. */
  readonly loadOlder = (): void => {
    const { hasOlderMessages, isLoadingOlder } = this.ports.transcript();
    if (!hasOlderMessages || isLoadingOlder) return;
    this.autoLoad = noteOlderPageRequested(this.clock.now());
    this.requestOlderPage();
  };

  readonly jumpToLatest = (): void => {
    this.cancelAttempt();
    this.noteTailDistance(0);
    if (jumpToLatestAction(this.ports.transcript()).kind === 'fetch') void this.loadLatest();
    else this.surface?.scrollToTail(true);
  };

  /** Whoever writes wants to see their message, and its answer. */
  showSentMessage(): void {
    if (!this.isFollowing()) this.jumpToLatest();
  }

  /** Called when the machine can be asked again for newer messages that it could not return. */
  readonly retryNewer = (): void => {
    if (!this.ports.transcript().hasNewerMessages || this.endLoad) return;
    this.canLoadNewer = true;
    if (this.isFollowing()) void this.loadLatest();
    else if (this.isNearEnd) void this.loadNewer();
  };

  readonly restoreTail = (): void => {
    this.endJump();
    this.noteTailDistance(0);
    void this.loadLatest();
  };

  /**
   * Stops following the end when the reader unfolds something, which new rows would otherwise push out of sight. Once
   * it is folded again, the end may be back in view, and is followed again. With `stays`, as for an open editor, it
   * isn't, however near it is.
   */
  readonly readOn = (stays = false): void => {
    if (this.isFollowing()) {
      this.surface?.leaveTail();
      this.notePlaceSoon();
    }
    if (!stays) this.clock.after(UNFOLDED_AFTER_MS, () => this.surface?.followIfNearTail());
  };

  /** Shows the first line of a form at the list's end that is taller than the screen, instead of its last line. */
  readonly readLast = (heightPx: number): boolean => {
    const hasScrolled = this.isFollowing() && !!this.surface?.scrollToLast(heightPx);
    if (hasScrolled) this.requestOffset = UNKNOWN_OFFSET;
    return hasScrolled;
  };

  /** Follows the end again, which the list has left only for this request. */
  readonly requestEnded = (): void => {
    if (this.requestOffset !== null && !this.isFollowing()) this.surface?.scrollToTail(false);
    this.requestOffset = null;
  };

  /** Does the same for a form that is a row. */
  readonly readRow = (rowId: string, heightPx: number): void => {
    if (this.isFollowing() && this.surface?.isLowerThan(heightPx)) this.surface.scrollToRow(rowId, false);
  };

  isFollowing(): boolean {
    return this.surface?.isFollowing() ?? true;
  }

  showRow(rowId: string): void {
    this.surface?.scrollToRow(rowId, false);
  }

  /** Shows the row, at the words that a search has found in it, and highlights it. */
  jumpToRow(rowId: string, found?: FoundWords): void {
    this.cancelAttempt();
    this.surface?.leaveTail();
    const attempt = (number: number) => {
      if (number < JUMP_ATTEMPTS)
        this.cancelAttempt = this.clock.after(JUMP_RETRY_MS, () => attempt(number + 1));
      if (found) this.surface?.scrollToWords(rowId, found, number > 1);
      else this.surface?.scrollToRow(rowId, number > 1);
      this.ports.highlight(rowId);
      this.cancelFading();
      this.cancelFading = this.clock.after(JUMP_HIGHLIGHT_MS, () => this.ports.highlight(null));
    };
    this.cancelAttempt = this.clock.after(0, () => attempt(1));
  }

  /** Shows what the reader saw there. Rows that were just loaded take a moment to render. */
  returnTo(place: ReaderPlace): void {
    this.cancelAttempt();
    this.surface?.leaveTail();
    this.place = place;
    const attempt = (number: number) => {
      if (this.surface?.returnTo(place) || number === JUMP_ATTEMPTS) return;
      this.cancelAttempt = this.clock.after(JUMP_RETRY_MS, () => attempt(number + 1));
    };
    this.cancelAttempt = this.clock.after(0, () => attempt(1));
  }

  endJump(): void {
    this.cancelAttempt();
    this.cancelFading();
    this.ports.highlight(null);
  }

  /** Once the window has another size, it is too late: the rows have moved already. */
  private notePlaceSoon(): void {
    if (this.isPlaceOutdated) return;
    this.isPlaceOutdated = true;
    this.clock.after(PLACE_AFTER_MS, () => {
      this.isPlaceOutdated = false;
      const place = this.surface?.readerPlace(this.width);
      if (place !== undefined) this.place = place;
    });
  }

  /**
   * Loads the messages that follow when the reader comes near the end of a window that lacks them. The list must not
   * follow that end, since it would scroll past what is loaded.
   */
  private noteWindowEnd(metrics: CompleteMetrics): void {
    const { viewportHeight } = metrics;
    const distance = nativeTailDistancePx(metrics);
    this.isNearEnd = distance <= START_REACHED_VIEWPORTS * viewportHeight;
    if (distance > autoLoadOlderRearmDistancePx(viewportHeight)) this.canLoadNewer = true;
    const { hasNewerMessages, isLoadingOlder } = this.ports.transcript();
    if (!this.isFollowing()) this.hasLeftTail = true;
    else if (!hasNewerMessages) this.hasLeftTail = false;
    else if (this.hasLeftTail) this.surface?.leaveTail();
    if (!hasNewerMessages || !this.hasLeftTail || this.endLoad) return;
    if (this.isNearEnd && this.canLoadNewer && !isLoadingOlder) void this.loadNewer();
  }

  private requestOlderPage(): void {
    const { ports, sessionId } = this;
    void this.keepPlaceDuring((beforePublish) => ports.loadOlderMessages(sessionId, { beforePublish }));
  }

  private async loadNewer(): Promise<void> {
    const { ports, sessionId } = this;
    const load = {};
    this.endLoad = load;
    this.canLoadNewer = false;
    ports.showLoadingNewer(true);
    await this.keepPlaceDuring(async (beforePublish) => {
      this.canLoadNewer = await ports.loadNewerMessages(sessionId, {
        beforePublish: () => {
          // The reader may have gone on to the end meanwhile.
          this.surface?.leaveTail();
          beforePublish();
        },
      });
      return this.canLoadNewer;
    });
    ports.showLoadingNewer(false);
    if (this.endLoad === load) this.endLoad = null;
  }

  private async keepPlaceDuring(loadPage: PageLoad): Promise<void> {
    let before: unknown;
    await this.surface?.keepPlaceDuring(async (beforePublish) => {
      const isPublished = await loadPage(() => {
        before = this.ports.transcript().messages;
        beforePublish();
      });
      return isPublished && this.ports.transcript().messages !== before;
    });
  }

  private async loadLatest(): Promise<void> {
    const load = {};
    this.endLoad = load;
    this.hasLeftTail = false;
    this.surface?.scrollToTail(false);
    if (await this.ports.loadLatestMessages(this.sessionId)) this.surface?.scrollToTail(false);
    if (this.endLoad === load) this.endLoad = null;
  }

  private noteTailDistance(distance: number): void {
    const { next, changed } = jumpToLatestVisibilityTransition(distance, this.isFarFromTail);
    this.isFarFromTail = next;
    if (changed) this.ports.showFarFromTail(next);
  }
}
