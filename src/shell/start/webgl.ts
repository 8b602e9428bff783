/** The pause before the second try: right after a graphics crash, a browser refuses every page a WebGL context. */
const ASK_AGAIN_MS = 1000;

function hasWebgl(): boolean {
  const gl = document.createElement('canvas').getContext('webgl2');
  // Browsers keep only a few contexts alive.
  gl?.getExtension('WEBGL_lose_context')?.loseContext();
  return gl !== null;
}

/** Whether the browser can draw the map. Tries twice before it says no. */
export async function canDraw(): Promise<boolean> {
  if (hasWebgl()) return true;
  await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_MS));
  return hasWebgl();
}
