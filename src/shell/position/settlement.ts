import { flatDistance, type GeoPoint } from '../../map/earth/geo';

interface Question {
  at: GeoPoint;
  force: boolean;
}

/** Looks something up where the player is: after a fair distance only, never twice at once. */
export class Lookup {
  private last: GeoPoint | undefined;
  /** Questions before the first `goOn` wait for it. */
  private busy = true;
  /** The latest question that had to wait. */
  private waiting: Question | undefined;

  constructor(
    private readonly minMoveM: number,
    private readonly find: (at: GeoPoint) => Promise<void>,
  ) {}

  /** `force` asks however near the last place is. */
  async ask(at: GeoPoint, force = false): Promise<void> {
    if (this.busy) {
      this.waiting = { at, force: force || this.waiting?.force === true };
      return;
    }
    if (!force && this.last && flatDistance(at, this.last) < this.minMoveM) return;
    this.last = at;
    this.busy = true;
    try {
      await this.find(at);
    } catch (error) {
      console.warn('településnév:', error);
    }
    await this.goOn();
  }

  /** Takes the next question. */
  async goOn(): Promise<void> {
    this.busy = false;
    const next = this.waiting;
    this.waiting = undefined;
    if (next) await this.ask(next.at, next.force);
  }
}
