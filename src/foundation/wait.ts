/** What a task gives within the time, or nothing. */
export const legfeljebb = <T>(task: Promise<T>, ms: number): Promise<T | undefined> =>
  Promise.race([task.catch(() => undefined), new Promise<undefined>((resolve) => setTimeout(resolve, ms))]);

/** The next pause before a host is asked again that doesn't answer: twice as long, but never more than an hour. */
export const longerPause = (ms: number): number => Math.min(2 * ms, 3_600_000);
