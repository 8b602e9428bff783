import { element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { textButton } from '../../windows/form/form';
import { outerLink } from '../../windows/links';
import { lazyPart } from '../../windows/part';
import { section, showPage, showSubpage } from '../page';

type Source = 'osm' | 'mapsforge' | 'weather' | 'borders' | 'models' | 'engine' | 'fonts' | 'music';

/** Names and addresses, the same in every language. */
const SOURCES: Record<Source, Record<string, string>> = {
  osm: {
    'openstreetmap.org/copyright': 'https://www.openstreetmap.org/copyright',
    ODbL: 'https://opendatacommons.org/licenses/odbl/',
  },
  mapsforge: {
    Mapsforge: 'https://github.com/mapsforge/mapsforge',
    Osmosis: 'https://wiki.openstreetmap.org/wiki/Osmosis',
    Geofabrik: 'https://download.geofabrik.de/',
  },
  weather: { 'Open-Meteo': 'https://open-meteo.com/', 'CC BY 4.0': 'https://creativecommons.org/licenses/by/4.0/' },
  borders: { 'Natural Earth': 'https://www.naturalearthdata.com/' },
  models: {},
  engine: {
    'three.js': 'https://threejs.org/',
    meshoptimizer: 'https://github.com/zeux/meshoptimizer',
    earcut: 'https://github.com/mapbox/earcut',
  },
  fonts: {
    Cinzel: 'https://github.com/NDISCOVER/Cinzel',
    'EB Garamond': 'https://github.com/octaviopardo/EBGaramond12',
    MedievalSharp: 'https://fonts.google.com/specimen/MedievalSharp',
    'SIL OFL 1.1': 'https://openfontlicense.org/',
  },
  music: {
    MuseScore_General: 'https://musescore.org/en/node/269869',
    'eSpeak NG': 'https://github.com/espeak-ng/espeak-ng',
  },
};

/** The licence notices that libraries in the game require in every copy. */
const notices = lazyPart(async () => {
  const answer = await fetch('licences.txt');
  if (!answer.ok) throw new Error(`licences.txt: HTTP ${answer.status}`);
  return answer.text();
});

/** Shows the notices on a page of the game, since an installed app can't open its own files in another window. */
const showNotices = (): void =>
  notices.open((text) => {
    const paragraphs = text.split(/\n{2,}/).map((paragraph) => element('p', {}, paragraph));
    showSubpage({ title: t('credits.engineTitle'), back: showCredits }, ...paragraphs);
  });

/** The open work that the game is built on. The map's own credit line leads here. */
export function showCredits(): void {
  const entries = Object.entries(SOURCES).map(([source, links]) =>
    section(
      `credits.${source}Title` as TextKey,
      element('p', {}, t(`credits.${source}Text` as TextKey)),
      element(
        'p',
        { class: 'credit-links' },
        ...Object.entries(links).map((link) => outerLink(...link)),
        source === 'engine' && textButton('MIT, ISC', showNotices),
      ),
    ),
  );
  showPage(
    t('credits.title'),
    element('p', {}, t('credits.intro')),
    ...entries,
    element('p', { class: 'credits-made' }, t('credits.made')),
  );
}
