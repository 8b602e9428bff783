/** A heap that gives back the value with the smallest key first. */
export class Kupac {
  private readonly keys: number[] = [];
  private readonly values: number[] = [];

  get size(): number {
    return this.keys.length;
  }

  push(key: number, value: number): void {
    const { keys, values } = this;
    let at = keys.length;
    while (at > 0) {
      const parent = (at - 1) >> 1;
      const parentKey = keys[parent] as number;
      if (parentKey <= key) break;
      keys[at] = parentKey;
      values[at] = values[parent] as number;
      at = parent;
    }
    keys[at] = key;
    values[at] = value;
  }

  pop(): number | undefined {
    const { keys, values } = this;
    const top = values[0];
    const key = keys.pop();
    const value = values.pop();
    if (key === undefined || value === undefined || !keys.length) return top;

    let at = 0;
    for (;;) {
      const left = 2 * at + 1;
      const right = left + 1;
      let child = at;
      let least = key;
      if (left < keys.length && (keys[left] as number) < least) least = keys[(child = left)] as number;
      if (right < keys.length && (keys[right] as number) < least) least = keys[(child = right)] as number;
      if (child === at) break;
      keys[at] = least;
      values[at] = values[child] as number;
      at = child;
    }
    keys[at] = key;
    values[at] = value;
    return top;
  }
}
