/**
 * Whether the pixels of a canvas can be read. To be called while the canvas is still empty. Some browsers return noise
 * instead of the pixels, so that pages can't recognise their users.
 */
export const isReadable = (pen: CanvasRenderingContext2D): boolean =>
  pen.getImageData(0, 0, 8, 1).data.every((part) => part < 128);
