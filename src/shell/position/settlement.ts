import { flatDistance, type GeoPoint } from '../../map/earth/geo';

interface Question {
  at: GeoPoint;
  force: boolean;
}

/** Looks something up at the player's position: again only after `minMoveM` metres, and never twice at once. */
export class Lookup {
  private last: GeoPoint | undefined;
  /** True from the start, so that questions wait for the first `goOn`. */
  private busy = true;
  /** The latest question that had to wait. */
  private waiting: Question | undefined;

  constructor(
    private readonly minMoveM: number,
    private readonly find: (at: GeoPoint) => Promise<void>,
  ) {}

  /** `force` asks even if the last point is near. */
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

  /** Asks the question that waits, if there is one. */
  async goOn(): Promise<void> {
    this.busy = false;
    const next = this.waiting;
    this.waiting = undefined;
    if (next) await this.ask(next.at, next.force);
  }
}
