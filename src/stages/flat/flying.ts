/** Something that shows for `life` seconds. A negative age has yet to begin. */
export interface Passing {
  age: number;
  life: number;
}

/** A small thing in the air. Pixels, and pixels in a second. */
export interface Flying extends Passing {
  x: number;
  y: number;
  vx: number;
  vy: number;
}

/** Makes all `dt` seconds older, and drops those whose time is over. */
export function age(all: Passing[], dt: number): void {
  let kept = 0;
  for (const one of all) {
    one.age += dt;
    if (one.age < one.life) all[kept++] = one;
  }
  all.length = kept;
}

/** The same for things that move meanwhile; `accelerate` is what weight and air do to the speed of each. */
export function fly<Thing extends Flying>(
  all: Thing[],
  dt: number,
  accelerate: (thing: Thing, dt: number) => void,
): void {
  age(all, dt);
  for (const thing of all) {
    accelerate(thing, dt);
    thing.x += thing.vx * dt;
    thing.y += thing.vy * dt;
  }
}
