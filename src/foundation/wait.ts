/** What a task gives within the time, or nothing. */
export const legfeljebb = <T>(task: Promise<T>, ms: number): Promise<T | undefined> =>
  Promise.race([task.catch(() => undefined), new Promise<undefined>((resolve) => setTimeout(resolve, ms))]);
