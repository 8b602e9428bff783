/** Calls `read` once for each object, and keeps the result for as long as the object lives. */
export function oncePer<K extends object, T>(read: (thing: K) => T): (thing: K) => T {
  const known = new WeakMap<K, { value: T }>();
  return (thing) => {
    const found = known.get(thing) ?? { value: read(thing) };
    known.set(thing, found);
    return found.value;
  };
}
