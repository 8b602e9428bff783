/** The listeners of a value, called in the order in which they were added. */
export class Listeners<Values extends unknown[]> {
  private readonly all = new Set<(...values: Values) => void>();

  /** Returns a function that removes the listener again. */
  add(listener: (...values: Values) => void): () => void {
    this.all.add(listener);
    return () => void this.all.delete(listener);
  }

  tell(...values: Values): void {
    for (const listener of this.all) listener(...values);
  }
}
