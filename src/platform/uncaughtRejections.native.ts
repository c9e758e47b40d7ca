type RejectionTracker = {
  enablePromiseRejectionTracker?: (options: {
    allRejections: boolean;
    onUnhandled: (id: number, reason: unknown) => void;
    onHandled: () => void;
  }) => void;
};

export function onUncaughtRejection(take: (reason: unknown) => boolean): void {
  // Node lacks this global of the phones' script runtime.
  const runtime: RejectionTracker | null = typeof HermesInternal === 'undefined' ? null : HermesInternal;
  runtime?.enablePromiseRejectionTracker?.({
    allRejections: true,
    onUnhandled: (_, reason) => {
      // This tracker replaces the one that shows developers their mistakes.
      if (!take(reason)) console.error('Uncaught in a promise:', reason);
    },
    onHandled: () => {},
  });
}
