/** Something that is shown for `life` seconds. While its age is negative, it has yet to appear. */
export interface Passing {
  age: number;
  life: number;
}

/** A small thing in the air. Positions are in pixels, speeds in pixels per second. */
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

/** Makes all `dt` seconds older, as `age` does, and moves them. `accelerate` changes their speed, as gravity does. */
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
