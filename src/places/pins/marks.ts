import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { viewer } from '../../view/live';
import type { Seen, Spot } from './sight';
import { onTap } from './tap';
import './marks.css';

/** Lies over the map, and over the player, who hides no place that lies ahead. */
const layer = element('div', { id: 'poi-layer' });
layer.style.setProperty('--pin-size', `${CONFIG.poi.size}px`);

function onMap({ x, y }: MouseEvent): Spot {
  const { left, top } = layer.getBoundingClientRect();
  return { x: x - left, y: y - top };
}

/**
 * A button over the map that stands for something on the ground. It writes to the page only what changed, and moves by
 * a bare box around it: browsers style a moving button many times slower, and one with an animation slower still.
 */
export abstract class Mark<T> {
  x = 0;
  y = 0;
  shown = false;
  private opacity = 1;
  private order = 0;
  readonly button: HTMLButtonElement;
  protected readonly post: HTMLElement;

  constructor(
    public item: T,
    name: string,
    ...content: Node[]
  ) {
    this.button = element('button', { class: `${name} cam-pass`, attributes: { type: 'button' } }, ...content);
    this.post = element('div', { attributes: { hidden: true } }, this.button);
    // A key presses without a place.
    onTap(this.button, (event) => this.tap(event.detail === 0 ? this : onMap(event)));
    layer.append(this.post);
    if (!layer.isConnected) viewer()?.scene.container.append(layer);
  }

  /** Takes what it stands for from now on. */
  bind(item: T): void {
    this.item = item;
  }

  protected abstract tap(at: Spot): void;

  /** Stands where its place is seen; hidden when it isn't. */
  stand(at: Readonly<Seen> | undefined): void {
    if (at) this.move(at);
    if (this.shown === (at !== undefined)) return;
    this.shown = !this.shown;
    this.post.hidden = !this.shown;
  }

  /** Puts it before the marks of a lower order. */
  stack(order: number): void {
    if (order === this.order) return;
    this.order = order;
    this.post.style.zIndex = String(order);
  }

  private move({ x, y, opacity }: Readonly<Seen>): void {
    const { style } = this.post;
    if (opacity !== this.opacity) style.opacity = String(opacity);
    if (x !== this.x || y !== this.y) style.transform = `translate(${x}px, ${y}px)`;
    this.opacity = opacity;
    this.x = x;
    this.y = y;
  }
}

/** Marks by what they stand for: what stays keeps its mark, also when the list brings it as a new object. */
export class Marks<T, M extends Mark<T>> {
  list: readonly M[] = [];
  private readonly bound = new Map<string, M>();
  private readonly free: M[] = [];

  constructor(
    private readonly idOf: (item: T) => string,
    private readonly make: (item: T) => M,
  ) {}

  bind(items: readonly T[]): void {
    const ids = new Set(items.map(this.idOf));
    for (const [id, mark] of this.bound) {
      if (ids.has(id)) continue;
      mark.stand(undefined);
      this.bound.delete(id);
      this.free.push(mark);
    }
    this.list = items.map((item) => this.markOf(item));
  }

  private markOf(item: T): M {
    const id = this.idOf(item);
    const mark = this.bound.get(id) ?? this.free.pop() ?? this.make(item);
    this.bound.set(id, mark);
    if (mark.item !== item) mark.bind(item);
    return mark;
  }
}
