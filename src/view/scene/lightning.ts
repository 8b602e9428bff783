/**
 * Plans the flashes of thunderstorms. All times are milliseconds of one clock. The next flash stays planned while there
 * is no thunder.
 */
export class Lightning {
  private next = 0;
  private until = 0;

  flashes(now: number, random: () => number): boolean {
    if (!this.next) this.next = now + 4000 + random() * 9000;
    if (now >= this.next) {
      this.until = now + 90 + random() * 90;
      this.next = now + 5000 + random() * 12_000;
    }
    return now < this.until;
  }
}
