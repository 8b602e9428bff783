/** The result of a task, or nothing if it fails or takes longer than `ms`. */
export const legfeljebb = <T>(task: Promise<T>, ms: number): Promise<T | undefined> =>
  Promise.race([task.catch(() => undefined), new Promise<undefined>((resolve) => setTimeout(resolve, ms))]);

/** How long to wait before a host that doesn't answer is asked again: twice the last pause, but at most an hour. */
export const longerPause = (ms: number): number => Math.min(2 * ms, 3_600_000);
