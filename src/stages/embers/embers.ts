import { bekapcsolva } from '../../foundation/device/effects';
import { listen } from '../../foundation/events';
import { PopupCanvas, type FieldSettings } from './field';
import { SZINEK, type Role } from './sparks';
import './embers.css';

interface EmberSettings extends FieldSettings {
  enabled: boolean;
  /** The speed of the strongest wind, in pixels per second. */
  wind: number;
}

const DEFAULTS: EmberSettings = {
  enabled: true,
  density: 0.00022,
  min: 22,
  max: 110,
  minR: 0.7,
  maxR: 2.9,
  minSpeed: 26,
  maxSpeed: 74,
  minLife: 2.2,
  maxLife: 5.5,
  wind: 26,
  alpha: 0.9,
};

/** The longest step in seconds, so that the sparks don't leap when a hidden page is shown again. */
const LONGEST_STEP = 0.05;

/** The sparks are slow: 30 pictures per second are enough. */
const SHORTEST_STEP_MS = 30;

const isRole = (mood: string | undefined): mood is Role => mood !== undefined && Object.hasOwn(SZINEK, mood);

/** Lets embers rise over open windows, in the colour of each window's mood. */
export class PopupEmbers {
  private readonly cfg: EmberSettings;
  private readonly vasznak = new Map<Element, PopupCanvas>();
  private life: AbortController | undefined;
  private windows: HTMLElement[] = [];
  private futo = 0;
  private utolso = 0;
  private ido = Math.random() * 100;

  constructor(cfg: Partial<EmberSettings> = {}) {
    this.cfg = { ...DEFAULTS, ...cfg };
  }

  /** Watches the page's windows, and those that later parts of the game add. */
  start(): void {
    if (!this.cfg.enabled || this.life) return;
    this.life = new AbortController();
    const { signal } = this.life;
    const watcher = new MutationObserver(() => this.szinkron());
    const take = () => {
      this.windows = [...document.querySelectorAll<HTMLElement>('[id$="-popup"]')];
      for (const block of this.windows) watcher.observe(block, { attributeFilter: ['hidden', 'class', 'data-parazs'] });
    };
    take();
    const arrivals = new MutationObserver(() => {
      take();
      this.szinkron();
    });
    arrivals.observe(document.body, { childList: true });
    signal.addEventListener('abort', () => arrivals.disconnect());
    // By night the windows are dark, and their embers need other colours.
    watcher.observe(document.documentElement, { attributeFilter: ['data-daytime'] });
    signal.addEventListener('abort', () => watcher.disconnect());
    listen('kestrine:effects', () => this.szinkron(), signal);
    this.szinkron();
  }

  stop(): void {
    this.life?.abort();
    this.life = undefined;
    this.windows = [];
    for (const card of this.vasznak.keys()) this.quench(card);
    this.run();
  }

  private szinkron(): void {
    const on = bekapcsolva();
    for (const block of this.windows) {
      const card = block.querySelector('.menu-card');
      if (!card) continue;
      if (on && burns(block))
        this.canvasOver(card).setColours(isRole(block.dataset.parazs) ? block.dataset.parazs : 'alap');
      else this.quench(card);
    }
    this.run();
  }

  private canvasOver(card: Element): PopupCanvas {
    const canvas = this.vasznak.get(card) ?? new PopupCanvas(card, this.cfg);
    this.vasznak.set(card, canvas);
    return canvas;
  }

  private quench(card: Element): void {
    this.vasznak.get(card)?.remove();
    this.vasznak.delete(card);
  }

  /** Requests frames only while embers burn: the map draws in the same frames, and needs their time. */
  private run(): void {
    if (this.vasznak.size === 0) {
      cancelAnimationFrame(this.futo);
      this.futo = 0;
    } else if (this.futo === 0) {
      this.utolso = performance.now();
      this.futo = requestAnimationFrame(this.frame);
    }
  }

  private readonly frame = (now: number): void => {
    this.futo = requestAnimationFrame(this.frame);
    if (now - this.utolso < SHORTEST_STEP_MS) return;
    const dt = Math.min(LONGEST_STEP, (now - this.utolso) / 1000);
    this.utolso = now;
    this.ido += dt;
    // Two slow waves that are in step again only after ten minutes, so that the wind doesn't visibly repeat.
    const wind = (Math.sin(0.37 * this.ido) * 0.6 + Math.sin(0.13 * this.ido + 1.7) * 0.4) * this.cfg.wind;
    for (const canvas of this.vasznak.values()) canvas.rajzol(dt, wind, this.ido);
  };
}

/** Whether embers rise over a window. Not over a stage that fills it: the player looks at the stage itself. */
const burns = ({ hidden, classList }: HTMLElement): boolean => !hidden && !classList.contains('filled');
