import { element } from '../../foundation/page/element';
import { belyeg, brightness, szuletik, vilagosE, type PopupSpark, type Role, type SparkSettings } from './sparks';

export interface FieldSettings extends SparkSettings {
  /** Sparks per square pixel; their number stays between `min` and `max`. */
  density: number;
  min: number;
  max: number;
  /** How strongly the whole field glows. */
  alpha: number;
}

const SHARPEST = 2;
/** The radius of the halo, as a multiple of the spark's. */
const HALO = 3.6;
/** Pixels beyond the sheet at which a spark is given up (top), or comes back in from the other side. */
const OUTSIDE = { top: 20, side: 30 };

/** The sparks over one window. */
export class PopupCanvas {
  szerep: Role = 'alap';
  readonly reszek: PopupSpark[] = [];
  private readonly canvas = element('canvas', { class: 'parazs-vaszon', attributes: { 'aria-hidden': 'true' } });
  private readonly ctx = this.canvas.getContext('2d');
  private readonly size = new ResizeObserver(() => this.meret());
  private w = 0;
  private h = 0;
  private vilagos = false;

  constructor(
    private readonly card: Element,
    private readonly cfg: FieldSettings,
  ) {
    card.append(this.canvas);
    this.size.observe(this.canvas);
  }

  remove(): void {
    this.size.disconnect();
    this.canvas.remove();
  }

  /** Chooses the colours for a mood, to suit the sheet's present background. */
  setColours(szerep: Role): void {
    this.szerep = szerep;
    this.vilagos = vilagosE(getComputedStyle(this.card).backgroundColor);
  }

  /** Follows the size of the sheet and draws at once: a canvas whose size changes is emptied. */
  private meret(): void {
    const { canvas, cfg, reszek } = this;
    const w = (this.w = canvas.clientWidth);
    const h = (this.h = canvas.clientHeight);
    const ratio = Math.min(SHARPEST, devicePixelRatio);
    canvas.width = Math.round(w * ratio);
    canvas.height = Math.round(h * ratio);
    const count = Math.max(cfg.min, Math.min(cfg.max, Math.round(w * h * cfg.density)));
    reszek.length = Math.min(reszek.length, count);
    while (reszek.length < count) {
      const spark = szuletik(w, h, cfg);
      // Otherwise all sparks would light up and die out together.
      spark.eletkor = Math.random() * 0.85 * spark.elet;
      reszek.push(spark);
    }
    this.rajzol(0, 0, 0);
  }

  /** Moves the sparks by `dt` seconds and draws them. */
  rajzol(dt: number, wind: number, clock: number): void {
    const { ctx, w, h, cfg, vilagos } = this;
    if (!ctx || w === 0 || h === 0) return;
    // Set anew each time: a canvas that lost its graphics context for a moment has lost the scale, too.
    const scale = ctx.canvas.width / w;
    ctx.setTransform(scale, 0, 0, scale, 0, 0);
    ctx.clearRect(0, 0, w, h);
    ctx.globalCompositeOperation = vilagos ? 'source-over' : 'lighter';
    const stamp = belyeg(this.szerep, vilagos);
    for (const spark of this.reszek) {
      if (!this.move(spark, dt, wind)) continue;
      const alpha = Math.min(1, brightness(spark, clock) * cfg.alpha);
      if (alpha <= 0.01) continue;
      const reach = HALO * spark.r;
      ctx.globalAlpha = alpha;
      ctx.drawImage(stamp, spark.x - reach, spark.y - reach, 2 * reach, 2 * reach);
    }
  }

  /** Moves a spark. Returns false if its life was over, and it has begun a new one. */
  private move(spark: PopupSpark, dt: number, wind: number): boolean {
    const { w, h, cfg } = this;
    spark.eletkor += dt;
    if (spark.eletkor >= spark.elet || spark.y < -OUTSIDE.top) {
      Object.assign(spark, szuletik(w, h, cfg));
      return false;
    }
    spark.y -= spark.fel * dt;
    spark.x += wind * spark.kitettseg * dt;
    if (spark.x < -OUTSIDE.side) spark.x += w + 2 * OUTSIDE.side;
    else if (spark.x > w + OUTSIDE.side) spark.x -= w + 2 * OUTSIDE.side;
    return true;
  }
}
