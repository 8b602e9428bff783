/** Metres: the side of a cell, the height and the thickness of its walls, and the height of the player's eye. */
export const CELLA = 2;
export const MAGAS = 2.6;
export const VAST = 0.16;
export const SZEM = 1.45;
