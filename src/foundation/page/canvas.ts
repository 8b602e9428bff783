/**
 * Whether a canvas can be read, asked while it is still empty. Some browsers tell noise in place of what is on it, so
 * that no page recognises their users.
 */
export const isReadable = (pen: CanvasRenderingContext2D): boolean =>
  pen.getImageData(0, 0, 8, 1).data.every((part) => part < 128);
