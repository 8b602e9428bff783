/** The code that comes up most often, and how often; the alphabet decides between equals. */
export function mostFrequent(codes: readonly string[]): [code: string, n: number] | undefined {
  const counts = new Map<string, number>();
  for (const code of codes) counts.set(code, (counts.get(code) ?? 0) + 1);
  return [...counts].toSorted(([a, m], [b, n]) => n - m || (a < b ? -1 : 1))[0];
}
