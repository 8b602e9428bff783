/** Works something out once for each thing, and forgets it with the thing. */
export function oncePer<K extends object, T>(read: (thing: K) => T): (thing: K) => T {
  const known = new WeakMap<K, { value: T }>();
  return (thing) => {
    const found = known.get(thing) ?? { value: read(thing) };
    known.set(thing, found);
    return found.value;
  };
}
