// Paints the faces that players choose from: npx tsx tools/art/avatars.ts [id …]
import { mkdirSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { CONFIG } from '../../src/foundation/config/config';
import { inStudio, STUDIO } from './modelled/page';

const SIDE = 256;
const { dir, ext, ids } = CONFIG.profile.avatars;
const wanted = process.argv.slice(2);

const folder = fileURLToPath(new URL(`../../public/${dir}`, import.meta.url));
mkdirSync(folder, { recursive: true });
await inStudio(async (page) => {
  for (const id of wanted.length > 0 ? wanted : ids) {
    const picture = await page.evaluate(
      async ([address, name, side]) => {
        const studio = (await import(address)) as { portrait: (id: string, size: number) => string };
        return studio.portrait(name, side);
      },
      [STUDIO, id, SIDE] as const,
    );
    writeFileSync(`${folder}${id}${ext}`, Buffer.from(picture.slice(picture.indexOf(',') + 1), 'base64'));
  }
});
