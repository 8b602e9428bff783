import { Sprite, SpriteMaterial, Vector3, type Camera } from 'three';
import type { Projection, WorldPoint } from '../../map/earth/geo';
import type { FeatureGroup } from '../../map/tiles/types';
import type { Theme } from '../theme/theme3d';
import type { MapLabel, RgbaColor, TileObject } from '../types';
import { chooseLabels, LABEL_DEFAULTS, NameIndex, type LabelChoice, type LabelOptions } from './labelchoice';
import { LabelRoom } from './labelroom';
import { textTexture, type TextPicture } from './textures';

/** Metres above the ground. */
const LABEL_Y = 12;
const LABEL_ORDER = 200;
const DEFAULT_COLOR: RgbaColor = { r: 230, g: 235, b: 245, a: 1 };
/** In device coordinates: a name near the edge stays while its point is already outside. */
const EDGE = { x: 1.15, y: 1.2 };
/** From a name's middle, the shares of its picture that the letters fill. */
const TAKEN = { x: 0.44, y: 0.34 };
/** A hidden name needs more room to come back than to stay. */
const NEW_MARGIN = 1.15;

class Label extends Sprite implements MapLabel {
  stale = false;
  readonly text: string;
  readonly world: WorldPoint;
  readonly group: FeatureGroup;
  readonly px: { w: number; h: number };

  constructor({ text, world, feature }: LabelChoice, { texture, w, h }: TextPicture) {
    super(new SpriteMaterial({ map: texture, depthTest: false, depthWrite: false, sizeAttenuation: false }));
    this.text = text;
    this.world = world;
    this.group = feature.properties.g;
    this.px = { w, h };
    this.renderOrder = LABEL_ORDER;
    // Until a frame finds room for it.
    this.visible = false;
  }
}

/** The names on the map. */
export class Labels {
  shown = false;
  detail = false;
  private readonly options: LabelOptions;
  private readonly live = new Set<MapLabel>();
  private readonly names = new NameIndex<MapLabel>();
  private readonly pictures = new Map<string, TextPicture>();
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
      const { x, z } = tile.object.position;
      label.position.set(choice.world.x - x, LABEL_Y, choice.world.z - z);
      this.scale(label);
      tile.object.add(label);
      this.live.add(label);
      names.add(label);
      return label;
    });
  }

  drop(tile: TileObject): void {
    for (const label of tile.labels ?? []) {
      label.removeFromParent();
      label.material.dispose();
      this.live.delete(label);
      this.names.remove(label);
    }
    tile.labels = null;
  }

  resize(w: number, h: number): void {
    this.view.w = Math.max(1, w);
    this.view.h = Math.max(1, h);
    for (const label of this.live) this.scale(label);
  }

  /** Forgets the drawn names; the tiles must be built again. */
  forgetPictures(): void {
    for (const { texture } of this.pictures.values()) texture.dispose();
    this.pictures.clear();
  }

  /**
   * Each frame: hides what is out of reach, out of the view or would lie on another name. `screen` is the view's height in
   * metres. Names that already show come first, so that they don't take turns.
   */
  update(focus: WorldPoint, screen: number, camera?: Camera): void {
    if (!this.shown) return;
    const reach = (screen * this.options.maxScreens) ** 2;
    this.room.clear();
    for (const label of this.live) {
      if (label.visible) label.visible = this.near(label, focus, reach) && this.fits(label, camera, 1);
    }
    for (const label of this.live) {
      if (!label.visible) label.visible = this.near(label, focus, reach) && this.fits(label, camera, NEW_MARGIN);
    }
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
    return this.room.take(text, (x * w) / 2, (y * h) / 2, TAKEN.x * px.w * margin, TAKEN.y * px.h * margin);
  }

  private scale(label: MapLabel): void {
    label.scale.set(label.px.w / this.view.h, label.px.h / this.view.h, 1);
  }

  private picture({ text, feature }: LabelChoice): TextPicture {
    const { g, s } = feature.properties;
    const { labelColor, fill, stroke } = this.theme.styleFor(g, s);
    const color = `#${this.theme.bake(labelColor ?? fill ?? stroke ?? DEFAULT_COLOR).getHexString()}`;
    const key = `${text}|${color}`;
    const known = this.pictures.get(key);
    if (known) return known;
    const outline = this.theme.varRaw('--label-outline', '') || undefined;
    const family = this.theme.varRaw('--label-font', '') || undefined;
    const picture = textTexture(text, color, outline, family);
    this.pictures.set(key, picture);
    return picture;
  }
}
