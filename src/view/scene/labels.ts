import { Vector3, type Camera } from 'three';
import { CONFIG } from '../../foundation/config/config';
import type { Projection, WorldPoint } from '../../map/earth/geo';
import type { FeatureGroup } from '../../map/tiles/types';
import type { Theme } from '../theme/theme3d';
import type { MapLabel, TileObject } from '../types';
import { chooseLabels, LABEL_DEFAULTS, NameIndex, type LabelChoice, type LabelOptions } from './labelchoice';
import { LabelRoom } from './labelroom';
import { NamePicture } from './namepicture';
import { LABEL_Y, Signs } from './signs';

/**
 * How far from the screen's middle a name's point may lie, in device coordinates: beyond the edge at 1, a part of the
 * name may still be visible.
 */
const EDGE = { x: 1.15, y: 1.2 };
/** How far the letters reach from a name's middle, as shares of its picture's width and height. */
const TAKEN = { x: 0.44, y: 0.34 };
/** A hidden name needs more room to come back than to stay. */
const NEW_MARGIN = 1.15;
/** Half the side of the square that a pin keeps clear of names. Only the pin's rim may touch them. */
const PIN_HALF = 0.4 * CONFIG.poi.size;
/** The most pictures of names to draw in a frame: more would delay the frame. */
const DRAWN_PER_FRAME = 3;
/** How many pictures of removed names are kept for a player who turns back. */
const SPARE_PICTURES = 150;

class Label implements MapLabel {
  stale = false;
  visible = false;
  readonly text: string;
  readonly world: WorldPoint;
  readonly group: FeatureGroup;
  readonly px: { w: number; h: number };
  readonly spot: string;

  constructor(
    { text, world, feature }: LabelChoice,
    readonly picture: NamePicture,
  ) {
    this.text = text;
    this.world = world;
    this.group = feature.properties.g;
    this.px = picture.px;
    this.spot = `${text}@${world.x},${world.z}`;
  }
}

/** A pin, by its middle in pixels from the map's upper left corner. */
export interface PinSpot {
  readonly x: number;
  readonly y: number;
  readonly shown: boolean;
}

/** A box over the map that names keep clear of, such as the player's face. `x` and `y` are its middle. */
export interface ScreenBox {
  x: number;
  y: number;
  readonly halfWidth: number;
  readonly halfHeight: number;
}

/** The names on the map. */
export class Labels {
  shown = false;
  detail = false;
  private readonly options: LabelOptions;
  private readonly live = new Set<Label>();
  private readonly names = new NameIndex<MapLabel>();
  private readonly pictures = new Map<string, NamePicture>();
  private readonly signs = new Signs();
  readonly root = this.signs.root;
  /** Names that have room, but whose pictures are still to be drawn. */
  private readonly waiting: Label[] = [];
  private readonly seen = new Vector3();
  private readonly room: LabelRoom;
  private readonly view = { w: 1, h: 1 };

  constructor(
    private readonly proj: Projection,
    private readonly theme: Theme,
    private readonly hiddenGroups: ReadonlySet<string>,
    options: Partial<LabelOptions> = {},
  ) {
    this.options = { ...LABEL_DEFAULTS, ...options };
    this.room = new LabelRoom(this.options.dedupePx);
  }

  build(tile: TileObject): void {
    if (tile.labels) return;
    const { proj, names, options, detail } = this;
    tile.labels = chooseLabels(tile.features, proj, names, options, detail, tile.dz ?? 15).map((choice) => {
      const label = new Label(choice, this.picture(choice));
      // A name that shows already keeps its place before others get one.
      label.visible = this.signs.has(label.spot);
      this.live.add(label);
      names.add(label);
      return label;
    });
  }

  drop(tile: TileObject): void {
    const live: Set<MapLabel> = this.live;
    for (const label of tile.labels ?? []) {
      live.delete(label);
      this.names.remove(label);
    }
    tile.labels = null;
  }

  /** Chooses the names anew. */
  rebuild(tiles: Iterable<TileObject>): void {
    const all = [...tiles];
    for (const tile of all) this.drop(tile);
    if (this.shown) for (const tile of all) this.build(tile);
  }

  resize(w: number, h: number): void {
    this.view.w = Math.max(1, w);
    this.view.h = Math.max(1, h);
  }

  /** Lets the next frames draw the names again in the theme's new look, a few at a time. */
  repaint(): void {
    this.forgetUnused();
    for (const picture of this.pictures.values()) picture.fresh = false;
  }

  private forgetUnused(): void {
    const used = new Set([...this.live, ...this.signs.all].map(({ picture }) => picture));
    for (const [key, picture] of this.pictures) {
      if (used.has(picture)) continue;
      picture.dispose();
      this.pictures.delete(key);
    }
  }

  /**
   * Called each frame. `screen` is the view's height in metres. Names keep clear of pins and boxes. Returns whether the
   * names look different now.
   */
  update(
    focus: WorldPoint,
    screen: number,
    camera?: Camera,
    pins: readonly PinSpot[] = [],
    boxes: readonly ScreenBox[] = [],
  ): boolean {
    if (this.shown) {
      this.room.clear();
      for (const { shown, x, y } of pins) if (shown) this.cover(x, y, PIN_HALF, PIN_HALF);
      for (const { x, y, halfWidth, halfHeight } of boxes) this.cover(x, y, halfWidth, halfHeight);
      this.choose(focus, screen, camera);
    }
    for (const label of this.live) if (label.visible) this.signs.show(label);
    return this.signs.step(performance.now(), this.view.h);
  }

  private cover(x: number, y: number, halfWidth: number, halfHeight: number): void {
    this.room.hold('', x - this.view.w / 2, this.view.h / 2 - y, halfWidth, halfHeight);
  }

  /**
   * Hides names that are too far away, outside the view, or would overlap a pin, a box or another name. Names that
   * already show come first: otherwise, overlapping names would take turns.
   */
  private choose(focus: WorldPoint, screen: number, camera: Camera | undefined): void {
    if (this.pictures.size > this.live.size + SPARE_PICTURES) this.forgetUnused();
    const reach = (screen * this.options.maxScreens) ** 2;
    for (const label of this.live) {
      if (label.visible) this.admit(label, this.near(label, focus, reach) && this.fits(label, camera, 1));
    }
    for (const label of this.live) {
      if (!label.visible) this.admit(label, this.near(label, focus, reach) && this.fits(label, camera, NEW_MARGIN));
    }
    this.drawWaiting(focus);
  }

  /** Until its new picture is drawn, a name shows the old one, if there is any. */
  private admit(label: Label, hasRoom: boolean): void {
    label.visible = hasRoom && label.picture.texture !== null;
    if (hasRoom && !label.picture.fresh) this.waiting.push(label);
  }

  /** Draws the pictures of a few waiting names, the nearest first. */
  private drawWaiting({ x, z }: WorldPoint): void {
    const { waiting } = this;
    const distance = ({ world }: Label) => (world.x - x) ** 2 + (world.z - z) ** 2;
    waiting.sort((a, b) => distance(a) - distance(b));
    for (const label of waiting.slice(0, DRAWN_PER_FRAME)) {
      if (!label.picture.fresh) label.picture.draw();
      label.visible = true;
    }
    waiting.length = 0;
  }

  private near({ stale, group, world }: MapLabel, focus: WorldPoint, reach: number): boolean {
    if (stale || this.hiddenGroups.has(group)) return false;
    return (world.x - focus.x) ** 2 + (world.z - focus.z) ** 2 <= reach;
  }

  private fits({ text, world, px }: MapLabel, camera: Camera | undefined, margin: number): boolean {
    if (!camera) return true;
    const { x, y, z } = this.seen.set(world.x, LABEL_Y, world.z).project(camera);
    if (z > 1 || Math.abs(x) >= EDGE.x || Math.abs(y) >= EDGE.y) return false;
    const { w, h } = this.view;
    return this.room.take(text, (x * w) / 2, (y * h) / 2, TAKEN.x * px.w, TAKEN.y * px.h, margin);
  }

  private picture({ text, feature: { properties } }: LabelChoice): NamePicture {
    const key = `${properties.g}/${properties.s}/${text}`;
    let picture = this.pictures.get(key);
    if (!picture) this.pictures.set(key, (picture = new NamePicture(text, properties, this.theme)));
    return picture;
  }
}
