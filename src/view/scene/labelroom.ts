interface Taken {
  text: string;
  x: number;
  y: number;
  halfWidth: number;
  halfHeight: number;
}

/** The room that the names of one frame take up, in page pixels. */
export class LabelRoom {
  /** Reused from frame to frame, so that a frame allocates nothing. */
  private readonly boxes: Taken[] = [];
  private used = 0;

  /** The same name isn't repeated within `apart` pixels. */
  constructor(private readonly apart: number) {}

  clear(): void {
    this.used = 0;
  }

  /**
   * Takes a box, given by its centre, if nothing lies there yet and the same name isn't shown nearby. `margin` is a
   * factor by which the box and the distance to the same name are enlarged for this check.
   */
  take(text: string, x: number, y: number, halfWidth: number, halfHeight: number, margin = 1): boolean {
    const apart = this.apart * margin;
    for (let i = 0; i < this.used; i++) {
      const other = this.boxes[i] as Taken;
      const dx = Math.abs(x - other.x);
      const dy = Math.abs(y - other.y);
      if (dx < halfWidth * margin + other.halfWidth && dy < halfHeight * margin + other.halfHeight) return false;
      if (text === other.text && dx * dx + dy * dy < apart * apart) return false;
    }
    this.hold(text, x, y, halfWidth, halfHeight);
    return true;
  }

  /** Takes a box even if something lies there already. */
  hold(text: string, x: number, y: number, halfWidth: number, halfHeight: number): void {
    const box = (this.boxes[this.used++] ??= { text, x, y, halfWidth, halfHeight });
    box.text = text;
    box.x = x;
    box.y = y;
    box.halfWidth = halfWidth;
    box.halfHeight = halfHeight;
  }
}
