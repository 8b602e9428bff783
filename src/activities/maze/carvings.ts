/*
 * Paints the carving that belongs to a kind of maze: a table picks the painter, which draws
 * straight onto the given pen. The painters share a frame of 256 units and centre their motifs on
 * x = 128, so the caller has to scale the pen to the wall. They leave fill, stroke and line width
 * changed.
 */
import type { MazeKind } from '../../foundation/config/config.activities';
import type { Pen } from '../../view/scene/pen';
import { arnyal, LOOKS } from './looks';

type Box = readonly [x: number, y: number, width: number, height: number];

function fillBoxes(pen: Pen, colour: string, ...boxes: Box[]): void {
  pen.fillStyle = colour;
  for (const box of boxes) pen.fillRect(...box);
}

/**
 * Only lays out the path; the caller then fills or strokes it. The fresh path keeps earlier shapes
 * from being painted again.
 */
function oval(pen: Pen, x: number, y: number, across: number, up: number): void {
  pen.beginPath();
  pen.ellipse(x, y, across, up, 0, 0, 2 * Math.PI);
}

/** A cross on a slab. */
function cross(pen: Pen): void {
  // The dark box reaches 4 units beyond the slab on each side and remains visible as a rim.
  fillBoxes(pen, 'rgb(0 0 0 / 0.25)', [92, 64, 72, 132]);
  fillBoxes(pen, arnyal(LOOKS.kripta.wall, 0.12), [96, 68, 64, 124]);
  fillBoxes(pen, 'rgb(20 24 18 / 0.85)', [122, 82, 12, 96], [104, 108, 48, 12]);
  fillBoxes(pen, 'rgb(255 255 255 / 0.12)', [122, 82, 2, 96], [104, 108, 48, 2]);
}

/** A niche with a skull in it. */
function skull(pen: Pen): void {
  pen.fillStyle = '#0d0e0f';
  pen.beginPath();
  pen.moveTo(88, 200);
  pen.lineTo(88, 120);
  pen.quadraticCurveTo(128, 78, 168, 120);
  pen.lineTo(168, 200);
  pen.fill();
  fillBoxes(pen, '#cfc6ae', [116, 172, 24, 14]);
  oval(pen, 128, 160, 22, 20);
  pen.fill();
  fillBoxes(pen, '#1a1a1a', [126, 167, 4, 6], ...[118, 124, 130, 136].map((x): Box => [x, 180, 2, 6]));
  // The eyes have no colour of their own: they use the dark one that `fillBoxes` left on the pen
  // for nose and teeth.
  for (const x of [119, 137]) {
    oval(pen, x, 158, 6, 7);
    pen.fill();
  }
}

/** An iron ring with a chain. */
function chain(pen: Pen): void {
  pen.strokeStyle = '#3b3b3d';
  pen.lineWidth = 6;
  oval(pen, 128, 70, 16, 16);
  pen.stroke();
  pen.lineWidth = 5;
  for (let i = 0; i < 6; i++) {
    // Links alternate between wide and tall, 16 units apart, so that they seem to hang in one
    // another.
    const lies = i % 2 === 0;
    oval(pen, 128, 100 + 16 * i, lies ? 9 : 5, lies ? 6 : 10);
    pen.stroke();
  }
  pen.strokeStyle = 'rgb(160 160 165 / 0.35)';
  pen.lineWidth = 2;
  pen.beginPath();
  pen.arc(126, 68, 14, 1.1 * Math.PI, 1.6 * Math.PI);
  pen.stroke();
}

/**
 * The `Record` type demands a painter for each kind, so a new `MazeKind` does not compile without
 * one.
 */
const CARVINGS: Record<MazeKind, (pen: Pen) => void> = { kripta: cross, sirbolt: skull, kazamata: chain };

/** Adorns a wall, in a frame of 256 units each way. */
export const drawCarving = (pen: Pen, kind: MazeKind): void => CARVINGS[kind](pen);
