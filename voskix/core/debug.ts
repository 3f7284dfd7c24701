/** Measures how long something takes, in the browser's own recording: `logTimeStart('Tooltip')`, `logTimeEnd('Tooltip')`. */
export const debug = {
  logTimeStart(label: string): void {
    performance.mark(label);
  },
  logTimeEnd(label: string): void {
    if (performance.getEntriesByName(label, 'mark').length) performance.measure(label, label);
    performance.clearMarks(label);
  },
};

/** Runs something when the current work is done. */
export const defer = (run: () => void, delayMs = 0): ReturnType<typeof setTimeout> =>
  setTimeout(run, delayMs);
