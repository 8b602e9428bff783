/**
 * Whether a canvas can be read back; to be asked while it is still empty. Some browsers return noise instead of the
 * pixels, so that no page recognises their users by them.
 */
export const isReadable = (pen: CanvasRenderingContext2D): boolean =>
  pen.getImageData(0, 0, 8, 1).data.every((part) => part < 128);
