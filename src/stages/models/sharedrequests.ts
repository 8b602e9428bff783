/** Makes callers that request the same thing at the same time share one answer. */
export function sharedRequests<T>(): (name: string, ask: () => Promise<T>) => Promise<T> {
  const underWay = new Map<string, Promise<T>>();
  return (name, ask) => {
    const known = underWay.get(name);
    if (known) return known;
    const answer = ask().finally(() => underWay.delete(name));
    underWay.set(name, answer);
    return answer;
  };
}
