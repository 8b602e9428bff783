import type { Point } from './water';

/** A fish under water, `long` pixels wide when it swims across. Its mouth is at `at`; `way`: −1 is left, 1 is right. */
export function drawShadow(pen: CanvasRenderingContext2D, at: Point, long: number, way: number, t: number): void {
  const tail = 0.16 * Math.sin(9 * t);
  pen.save();
  pen.translate(at.x, at.y);
  // A fish that turns towards the viewer looks shorter, and one under water looks flat.
  pen.scale(-long * way, 0.5 * long);
  pen.fillStyle = 'rgb(12 26 30 / 42%)';
  pen.beginPath();
  pen.moveTo(0, 0);
  pen.bezierCurveTo(0.2, -0.26, 0.5, -0.2, 0.8, 0.5 * tail);
  pen.lineTo(1, tail - 0.17);
  pen.lineTo(0.94, tail);
  pen.lineTo(1, tail + 0.17);
  pen.lineTo(0.8, 0.5 * tail);
  pen.bezierCurveTo(0.5, 0.24, 0.2, 0.24, 0, 0);
  pen.fill();
  pen.restore();
}
