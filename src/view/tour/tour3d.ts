import { BufferAttribute, BufferGeometry, Group, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import type { Projection } from '../../map/earth/geo';
import type { LonLat } from '../../map/file/types';
import { yScaleFor } from '../tiles/heights';
import { toLocalLine } from '../tiles/local';
import type { Path } from '../tiles/path';
import { TriBuf } from '../tiles/tribuf';
import { bandWidths, szalag, vag } from './band';

/**
 * The band's height in layer-height units, about the same as that of streets: any higher, the tilted map would show it
 * beside them.
 */
const Y = 1;
/** The band is built again when the metres per pixel have changed by this share, since its width depends on them. */
const REBUILD_AT = 0.2;

const RED = 0xff2b1c;
/** The border stands out from the light map by day and from the dark one at night. */
const BORDER = {
  day: { color: 0x5c0a04, taken: 0.9, preview: 0.5 },
  dark: { color: 0xfff1e2, taken: 0.75, preview: 0.4 },
};
const ORIGIN = { x: 0, z: 0 };

/** The part of the map's scene that carries the band. */
export interface TourStage {
  scene: Object3D;
  container: HTMLElement;
}

export interface TourLook {
  /** Metres from the start that are walked already. */
  walked?: number;
  /** A route that is shown, but not taken. */
  preview?: boolean;
}

/** A walking tour's route as a red band on the map, easy to see at every zoom and through the fog. */
export class TourRoute {
  private readonly group = new Group();
  private meshes: Mesh[] = [];
  private readonly minPx: number;
  private readonly materials = {
    border: bandMaterial(BORDER.day.color, BORDER.day.taken),
    route: bandMaterial(RED, 1),
    walked: bandMaterial(RED, 0.4),
    previewBorder: bandMaterial(BORDER.day.color, BORDER.day.preview),
    preview: bandMaterial(RED, 0.65),
  };
  private path: LonLat[] | null = null;
  private walked = 0;
  private preview = false;
  /** The metres per pixel for which the band was last built; 0 if it must be built again. */
  private builtFor = 0;

  constructor(
    private readonly stage: TourStage,
    private readonly proj: Projection,
    { minPx }: { minPx?: number } = {},
  ) {
    this.minPx = minPx || 8;
    this.group.name = 'tura';
    stage.scene.add(this.group);
  }

  get visible(): boolean {
    return this.path !== null;
  }

  set(path: LonLat[] | null, { walked, preview }: TourLook = {}): void {
    this.path = path && path.length >= 2 ? path : null;
    this.walked = walked || 0;
    this.preview = preview ?? false;
    this.builtFor = 0;
    if (!this.path) this.empty();
  }

  clear(): void {
    this.set(null);
  }

  /** To be called when the day part has changed: the next frame draws the band anew. */
  frissit(): void {
    this.builtFor = 0;
  }

  /** Called each frame with the camera's metres per pixel. */
  update(mpp: number): void {
    if (!this.path || !(mpp > 0)) return;
    if (this.builtFor && Math.abs(mpp - this.builtFor) / this.builtFor < REBUILD_AT) return;
    this.builtFor = mpp;
    this.build(this.path, mpp);
  }

  private build(lonLats: LonLat[], mpp: number): void {
    this.empty();
    const { materials } = this;
    const route = toLocalLine(this.proj, ORIGIN, lonLats);
    const { core, border } = bandWidths(mpp, this.minPx);
    const y = Y * yScaleFor(mpp);
    this.colorBorder();
    if (this.preview) {
      this.addLayer(route, border, y, materials.previewBorder, 5);
      this.addLayer(route, core, y, materials.preview, 6);
    } else {
      const [, z = 0] = route;
      const [walked, rest] = vag(route, this.walked * this.proj.unitsPerMeter(z));
      this.addLayer(route, border, y, materials.border, 5);
      this.addLayer(walked, core, y, materials.walked, 6);
      this.addLayer(rest, core, y, materials.route, 6);
    }
    this.report();
  }

  private colorBorder(): void {
    const { color, taken, preview } = document.documentElement.dataset.daytime === 'day' ? BORDER.day : BORDER.dark;
    const { border, previewBorder } = this.materials;
    border.color.set(color);
    border.opacity = taken;
    previewBorder.color.set(color);
    previewBorder.opacity = preview;
  }

  private addLayer(path: Path, half: number, y: number, material: MeshBasicMaterial, order: number): void {
    const band = new TriBuf();
    szalag(band, path, half, y);
    const positions = band.positions();
    band.free();
    if (!positions.length) return;
    const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(positions, 3));
    geometry.computeBoundingSphere();
    const mesh = new Mesh(geometry, material);
    mesh.frustumCulled = false;
    mesh.renderOrder = order;
    this.group.add(mesh);
    this.meshes.push(mesh);
  }

  private empty(): void {
    for (const { geometry } of this.meshes) geometry.dispose();
    this.meshes = [];
    this.group.clear();
    this.report();
  }

  /** Writes the number of triangles to the page, where tests can read it. */
  private report(): void {
    const corners = this.meshes.map(({ geometry }) => geometry.getAttribute('position').count);
    this.stage.container.dataset.turaSzalag = String(corners.reduce((sum, count) => sum + count, 0) / 3);
  }
}

function bandMaterial(color: number, opacity: number): MeshBasicMaterial {
  return new MeshBasicMaterial({
    color,
    opacity,
    transparent: true,
    // Railways and bridges mustn't hide the route.
    depthTest: false,
    depthWrite: false,
    fog: false,
  });
}
