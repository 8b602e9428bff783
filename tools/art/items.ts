// Paints everything that the bag can hold: npx tsx tools/art/items.ts [id …]
import { mkdirSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { catalog, iconUrl } from '../../src/game/bag/inventory';
import { inStudio, STUDIO } from './modelled/page';
import { png } from './png';

const wanted = process.argv.slice(2);
const fileOf = (url: string) => fileURLToPath(new URL(`../../public/${url}`, import.meta.url));
mkdirSync(fileOf('icons/items/small'), { recursive: true });

await inStudio(async (page) => {
  for (const id of catalog().filter((item) => wanted.length === 0 || wanted.includes(item))) {
    for (const [side, pen, colors] of [
      [512, 0.009, 96],
      [96, 0.019, 64],
    ] as const) {
      const dots = await page.evaluate(
        async ([address, name, size, line]) => {
          const studio = (await import(address)) as { thing: (id: string, size: number, pen: number) => number[] };
          return studio.thing(name, size, line);
        },
        [STUDIO, id, side, pen] as const,
      );
      writeFileSync(fileOf(iconUrl(id, side > 96)), png(Uint8Array.from(dots), side, side, colors));
    }
  }
});
