/** Runs the follow engine on the events of a phone's list, and applies its writes. It never causes a render. */
import { type Clock, systemClock } from '@/utils/clock';
import {
  beginDrag,
  beginMomentum,
  beginPrepend,
  commitPrepend,
  disarmPrepend,
  endDragAt,
  endMomentum,
  type FollowState,
  type FollowStep,
  gestureActive,
  initialFollowState,
  onNativeContentGrowth,
  onNativePrependAnchorLayout,
  onNativeScroll,
  requestScrollToTail,
  settleDragWithoutMomentum,
  startFollowing,
  stopFollowing,
} from '../scroll/followEngine';
import { type AnchorCandidate, capturePrependAnchors, PREPEND_SHIFT_MIN_PX } from '../scroll/prependAnchors';
import { READING_LINE, type ReaderPlace } from '../scroll/readerPlace';
import {
  type CompleteMetrics,
  completeMetrics,
  emptyScrollMetrics,
  nativeTailDistancePx,
  observeContent,
  observeScroll,
  observeViewport,
  tailOffsetY,
} from '../scroll/scrollMetrics';
import { isNearTail } from '../scroll/tailMetrics';
import { tailTrace } from '../scroll/tailTrace';
import type { PageLoad } from './scrollSurface';

/** By then, every row has been laid out for the list's new width. */
const PLACE_SETTLES_MS = 1200;

export type NativeList = {
  scrollToOffset(options: { offset: number; animated: boolean }): void;
  scrollToEnd(options: { animated: boolean }): void;
};

/** A cell measures its place within its parent, the list's content. */
export type MeasurableCell = {
  measure(answer: (left: number, top: number, width: number, height: number) => void): void;
};

export class NativeScrollDriver {
  private list: NativeList | null = null;
  private state: FollowState;
  private metrics = emptyScrollMetrics();
  private readonly cells = new Map<string, MeasurableCell>();
  private readonly layouts = new Map<string, AnchorCandidate & { generation: number }>();
  /** Incremented for each older page: a layout from before it doesn't show where the row is now. */
  private generation = 0;
  /** The place to which the list returns while its rows are being laid out, unless the reader scrolls. */
  private returnsTo: { place: ReaderPlace; until: number } | null = null;

  constructor(
    startsAtTail: boolean,
    private readonly clock: Clock = systemClock,
  ) {
    const opened = initialFollowState(clock.now());
    this.state = startsAtTail ? opened : stopFollowing(opened);
  }

  attach(list: NativeList | null): void {
    this.list = list;
  }

  isFollowing(): boolean {
    return this.state.following;
  }

  /** Null until the list has reported both of its heights. */
  measured(): CompleteMetrics | null {
    return completeMetrics(this.metrics);
  }

  scrolled(metrics: CompleteMetrics): void {
    const before = this.state;
    this.metrics = observeScroll(metrics);
    this.state = onNativeScroll(before, metrics, this.clock.now());
    tailTrace({
      kind: 'scroll',
      ...traced(metrics),
      f: this.state.following,
      fPrev: before.following,
      g: gestureActive(before),
      pend: before.pendingWrite?.offsetY ?? null,
    });
  }

  contentResized(height: number): void {
    tailTrace({ kind: 'contentSize', h: height, rows: this.cells.size });
    this.metrics = observeContent(this.metrics, height);
    this.runContentRule();
    this.measureAnchor();
    this.returnToPlace();
  }

  viewportResized(height: number): void {
    tailTrace({ kind: 'layout', v: height });
    this.metrics = observeViewport(this.metrics, height);
    this.runContentRule();
  }

  dragBegan(): void {
    this.returnsTo = null;
    tailTrace({ kind: 'beginDrag' });
    this.state = beginDrag(this.state);
  }

  dragEnded(metrics: CompleteMetrics): void {
    this.metrics = observeScroll(metrics);
    tailTrace({ kind: 'endDrag', ...traced(metrics) });
    this.state = endDragAt(this.state, metrics, this.clock.now());
    // The list reports when momentum begins, but not that none will.
    this.clock.after(0, () => {
      tailTrace({ kind: 'endDragSettle', g: gestureActive(this.state) });
      this.state = settleDragWithoutMomentum(this.state);
      this.runContentRule();
    });
  }

  momentumBegan(): void {
    tailTrace({ kind: 'momentumBegin' });
    this.state = beginMomentum(this.state);
  }

  momentumEnded(): void {
    tailTrace({ kind: 'momentumEnd' });
    this.state = endMomentum(this.state);
    this.runContentRule();
  }

  /** Returns the function that removes the cell, with its layout, which could otherwise be taken for an anchor. */
  registerCell(key: string, cell: MeasurableCell): () => void {
    this.cells.set(key, cell);
    return () => {
      this.cells.delete(key);
      this.layouts.delete(key);
    };
  }

  cellLaidOut(layout: AnchorCandidate, why: 'layout' | 'measure' = 'layout'): void {
    this.layouts.set(layout.key, { ...layout, generation: this.generation });
    if (this.armedAnchors().some(({ key }) => key === layout.key)) this.resolveAnchors(why);
    if (layout.key === this.returnsTo?.place.rowId) this.returnToPlace();
  }

  scrollToTail(animated: boolean): void {
    this.returnsTo = null;
    const metrics = this.measured();
    if (metrics) {
      this.take(requestScrollToTail(this.state, metrics, this.clock.now()), animated);
    } else {
      this.list?.scrollToEnd({ animated });
      this.state = startFollowing(this.state, this.clock.now());
    }
  }

  leaveTail(): void {
    this.state = stopFollowing(this.state);
  }

  followIfNearTail(): void {
    const metrics = this.measured();
    if (metrics && isNearTail(nativeTailDistancePx(metrics))) this.scrollToTail(false);
  }

  /** 0 for a row that has not been laid out. */
  rowHeight(rowId: string): number {
    return this.layouts.get(rowId)?.height ?? 0;
  }

  readerPlace(): ReaderPlace | null | undefined {
    const metrics = this.measured();
    if (!metrics) return undefined;
    const line = readingLineIn(metrics);
    const [row] = capturePrependAnchors([...this.layouts.values()], line);
    const height = row && this.layouts.get(row.key)?.height;
    return row && height ? { rowId: row.key, path: [], share: Math.max(0, line - row.top) / height } : null;
  }

  showPlace(place: ReaderPlace): void {
    this.leaveTail();
    this.returnsTo = { place, until: this.clock.now() + PLACE_SETTLES_MS };
    this.returnToPlace();
  }

  async keepPlaceDuring(load: PageLoad): Promise<void> {
    if (this.measured()) this.state = beginPrepend(this.state);
    const hasChanged = await load(() => {
      const metrics = this.measured();
      if (!metrics) return;
      const anchors = capturePrependAnchors([...this.layouts.values()], metrics.offsetY);
      this.generation += 1;
      this.state = commitPrepend(this.state, metrics, anchors);
    });
    // It is still pending if the reader has gone back to the end meanwhile, and would then prevent every later pin.
    if (!hasChanged || this.state.prependPending) this.state = disarmPrepend(this.state);
  }

  private returnToPlace(): void {
    const metrics = this.measured();
    if (!metrics || !this.returnsTo) return;
    const { place, until } = this.returnsTo;
    const row = this.layouts.get(place.rowId);
    if (!row || this.clock.now() > until) return;
    const top = row.top + place.share * row.height - readingLineIn({ ...metrics, offsetY: 0 });
    const offset = Math.min(Math.max(0, top), tailOffsetY(metrics));
    if (Math.abs(offset - metrics.offsetY) >= PREPEND_SHIFT_MIN_PX) {
      this.take({ state: this.state, scrollToOffsetY: offset });
    }
  }

  private runContentRule(): void {
    const metrics = this.measured();
    if (!metrics) {
      tailTrace({ kind: 'rule-incomplete', ...this.metrics });
      return;
    }
    const before = this.state;
    const step = onNativeContentGrowth(before, metrics, this.clock.now());
    tailTrace({
      kind: 'rule',
      ...traced(metrics),
      f: step.state.following,
      g: gestureActive(before),
      pp: before.prependPending,
      pa: before.prependArmed,
      write: step.scrollToOffsetY,
      guard: step.state.pinGuard.backoffUntil,
    });
    this.take(step);
  }

  /** A cell that only moved does not always get a layout event. */
  private measureAnchor(): void {
    const key = this.armedAnchors().find((anchor) => this.cells.has(anchor.key))?.key;
    if (key === undefined) return;
    const { generation } = this;
    this.cells.get(key)?.measure((_left, top, _width, height) => {
      if (generation === this.generation) this.cellLaidOut({ key, top, height }, 'measure');
    });
  }

  private resolveAnchors(why: string): void {
    const metrics = this.measured();
    if (!metrics) return;
    const topOf = (key: string) => {
      const layout = this.layouts.get(key);
      return layout?.generation === this.generation ? layout.top : null;
    };
    const step = onNativePrependAnchorLayout(this.state, metrics, topOf, this.clock.now());
    tailTrace({ kind: 'prepend-anchor', why, y: metrics.offsetY, write: step.scrollToOffsetY });
    this.take(step);
  }

  private armedAnchors() {
    return (this.state.prependArmed && this.state.prependAnchors) || [];
  }

  private take({ state, scrollToOffsetY }: FollowStep, animated = false): void {
    this.state = state;
    if (scrollToOffsetY === null) return;
    this.list?.scrollToOffset({ offset: scrollToOffsetY, animated });
    // The list reports the new offset later. Until then, the next rule would pin again.
    this.metrics = { ...this.metrics, offsetY: scrollToOffsetY };
  }
}

function readingLineIn({ offsetY, viewportHeight }: CompleteMetrics): number {
  return offsetY + READING_LINE * viewportHeight;
}

function traced({ offsetY, contentHeight, viewportHeight }: CompleteMetrics) {
  return { y: offsetY, h: contentHeight, v: viewportHeight };
}
