import { afterEach, expect, test } from 'vitest';
import { element } from '../../foundation/page/element';
import type { RgbaColor } from '../types';
import { Theme } from './theme3d';

let link: HTMLLinkElement;
afterEach(() => link.remove());

async function applySheet(sheet: string): Promise<void> {
  link = element('link', { attributes: { rel: 'stylesheet', href: `/themes/${sheet}.css` } });
  const loaded = new Promise((resolve, reject) => {
    link.addEventListener('load', resolve);
    link.addEventListener('error', reject);
  });
  document.head.append(link);
  await loaded;
}

const drawnLayers = () => {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules].map((rule) => rule.cssText)).join();
  return Array.from(rules.matchAll(/\.mf-([a-z]+)(?:--([\w-]+))?/g), ([, group = '', subtype = '']) => ({
    group,
    subtype,
  }));
};

const isBlack = (color: RgbaColor | null) => color !== null && color.r + color.g + color.b === 0;

/** Layers whose colour is missing in the sheet would be drawn black. */
test.each(['medieval', 'winter', 'classic'])('the %s sheet has every colour of the map', async (sheet) => {
  await applySheet(sheet);
  const theme = new Theme();
  const layers = drawnLayers();
  const black = layers.filter(({ group, subtype }) => {
    const { fill, stroke } = theme.styleFor(group, subtype);
    return isBlack(fill) || isBlack(stroke);
  });
  expect(layers.length).toBeGreaterThan(100);
  expect(black).toEqual([]);
});
