import { wantsLessMotion } from '../../foundation/device/effects';
import { element } from '../../foundation/page/element';
import type { TrialStage } from '../live';
import { type Fit, fedes, type Ground } from './fit';
import { kepBe, type Picture } from './pictures';
import './flat.css';

/** The longest step in seconds: after a longer pause, the game goes on as if only this much time had passed. */
const LONGEST_STEP = 0.25;
const SHARPEST = 2;
/** Pixels by which the picture trembles for each second of shaking that is left. */
const SHAKE = 24;
/** How long a picture may take before a drawn one stands in for it. */
const SOON_MS = 300;
/** Seconds in which the picture fades in. */
const FADE_IN = 0.2;
/** Pixels of the page for each pixel painted beside the stage: a picture so coarse looks soft, and is fast to draw. */
const COARSE = 50;

/**
 * The base of all painted stages: a canvas that a landscape covers, placed by its horizon. These stages need no 3D, and
 * run in real time, so that a slow device plays the same game.
 */
export abstract class Szinpad2D implements TrialStage {
  /** The game's own step, before the picture is drawn. */
  onFrame: ((dt: number) => void) | undefined;
  /** Seconds since the stage began. */
  protected t = 0;
  /** Seconds that the picture still shakes. */
  protected razas = 0;
  /** The size of the stage, in pixels of the page. */
  protected W = 1;
  protected H = 1;
  protected fit: Fit;
  /** The landscape, once its picture has loaded or a drawn one stands in for it. */
  protected hatter: Picture | undefined;
  /** Canvas pixels for each pixel of the page. */
  protected sharpness = 1;

  private readonly canvas = element('canvas', { class: 'szinpad2d' });
  private readonly pen = this.canvas.getContext('2d', { alpha: false });
  private readonly sides = element('canvas', { class: 'stage-sides' });
  private readonly watcher = new ResizeObserver(() => {
    this.stale = true;
    // Until the next frame the old picture would be stretched over the new box.
    this.update(0);
  });
  /** Whether the size or a picture has changed since the last `arrange`. */
  private stale = true;
  private disposed = false;
  /** How many pictures have neither loaded nor been replaced by drawn ones yet. */
  private awaited = 0;
  /** The colour of the sheet that hides the stage until it has all pictures, so that they don't appear one by one. */
  private readonly paper: string;
  /** The opacity of that sheet. */
  private veil = 1;
  private last: number | undefined;

  constructor(
    private readonly host: HTMLElement,
    private readonly ground: Ground,
    land?: string,
    drawLand?: () => Picture,
  ) {
    this.fit = fedes(this.W, this.H, ground);
    this.paper = getComputedStyle(host).getPropertyValue('--sheet-deep');
    host.prepend(this.canvas, this.sides);
    host.classList.add('has-model');
    this.watcher.observe(host);
    if (land) this.load(land, (picture) => (this.hatter = picture), drawLand);
  }

  /** Places everything on the stage, for its present size and the pictures that are there. */
  protected abstract arrange(): void;

  /** Draws everything in front of the landscape. */
  protected abstract rajzol(pen: CanvasRenderingContext2D, dt: number): void;

  /**
   * Passes a picture to `take` once it has loaded. If that takes long or fails, the result of `draw` stands in for it.
   */
  protected load(address: string, take: (picture: Picture) => void, draw?: () => Picture): void {
    let paint: (() => Picture) | undefined;
    const put = () => {
      if (!paint || this.disposed) return;
      take(paint());
      this.stale = true;
    };
    // Canvases that were drawn ahead are empty after the page has lost its graphics context for a moment.
    this.canvas.addEventListener('contextrestored', put);
    const coming = kepBe(address);
    const soon = new Promise<undefined>((resolve) => setTimeout(resolve, SOON_MS));
    this.awaited += 1;
    void Promise.race([coming, soon]).then(async (picture) => {
      if (this.disposed) return;
      paint = picture ? () => picture : draw;
      put();
      this.awaited -= 1;
      const late = picture ? undefined : await coming;
      if (!late) return;
      paint = () => late;
      put();
    });
  }

  update(dt: number): void {
    if (this.disposed) return;
    const now = performance.now();
    const passed = this.last === undefined ? dt : (now - this.last) / 1000;
    const step = Math.min(LONGEST_STEP, Math.max(0, passed));
    this.last = now;
    this.t += step;
    this.play(step);
    // The game's step may have ended the stage.
    if (this.pen && !this.disposed) this.draw(this.pen, step);
  }

  /** A fault in the game's own step mustn't freeze the map under the card. */
  private play(step: number): void {
    try {
      this.onFrame?.(step);
    } catch (error) {
      console.warn('színpad: a menet —', error);
    }
  }

  private draw(pen: CanvasRenderingContext2D, dt: number): void {
    if (this.stale) this.meret();
    const { W, H, hatter, fit } = this;
    const scale = this.canvas.width / W;
    this.razas = Math.max(0, this.razas - dt);
    pen.setTransform(scale, 0, 0, scale, 0, 0);
    if (this.razas > 0 && !wantsLessMotion()) {
      const tremble = this.razas * SHAKE;
      pen.translate((Math.random() - 0.5) * tremble, (Math.random() - 0.5) * tremble);
    }
    if (hatter) pen.drawImage(hatter, fit.ox, fit.oy, hatter.width * fit.s, hatter.height * fit.s);
    this.rajzol(pen, dt);
    if (this.veil <= 0) return;
    pen.globalAlpha = this.veil;
    pen.fillStyle = this.paper;
    pen.fillRect(0, 0, W, H);
    pen.globalAlpha = 1;
    if (this.awaited === 0) this.veil -= dt / FADE_IN;
  }

  private meret(): void {
    const { canvas } = this;
    this.sharpness = Math.min(devicePixelRatio, SHARPEST);
    this.stale = false;
    this.W = Math.max(1, canvas.clientWidth);
    this.H = Math.max(1, canvas.clientHeight);
    canvas.width = Math.round(this.W * this.sharpness);
    canvas.height = Math.round(this.H * this.sharpness);
    this.fit = fedes(this.W, this.H, this.ground, this.hatter);
    this.arrange();
    this.paintSides();
  }

  /** Where the stage is narrower than its box, continues the landscape beside it, out of focus. */
  private paintSides(): void {
    const { host, sides, hatter, fit, W, H } = this;
    const whole = host.clientWidth;
    const pen = sides.getContext('2d');
    sides.hidden = whole - W < COARSE;
    if (sides.hidden || !hatter || !pen) return;
    sides.width = whole / COARSE;
    sides.height = H / COARSE;
    pen.scale(sides.width / whole, sides.height / H);
    pen.fillRect(0, 0, whole, H);
    pen.globalAlpha = 0.8;
    // Softened in two ways: Safari lacks `filter`, Firefox `imageSmoothingQuality`.
    pen.imageSmoothingQuality = 'high';
    pen.filter = 'blur(1px)';
    pen.drawImage(hatter, 0, fit.oy, whole, hatter.height * fit.s);
    // The sides fade out over the stage's edges: a mask on the stage would cost each frame more than all the rest.
    const gap = W - 4 * COARSE;
    pen.clearRect((whole - gap) / 2, 0, gap, H);
  }

  dispose(): void {
    this.disposed = true;
    this.onFrame = undefined;
    this.watcher.disconnect();
    this.canvas.remove();
    this.sides.remove();
    this.host.classList.remove('has-model');
  }
}
