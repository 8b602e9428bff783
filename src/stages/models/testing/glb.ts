const HEADER = 20;

/** A model file whose scene has this name; `json` puts other content into it. */
export function glb(name: string, json = JSON.stringify({ asset: { version: '2.0' }, scene: 0, scenes: [{ name }] })) {
  const text = new TextEncoder().encode(json.padEnd(Math.ceil(json.length / 4) * 4));
  const file = new Uint8Array(HEADER + text.length);
  const header = new DataView(file.buffer);
  [0x46546c67, 2, file.length, text.length, 0x4e4f534a].forEach((value, i) => header.setUint32(i * 4, value, true));
  file.set(text, HEADER);
  return file;
}
