import { CONFIG } from '../../foundation/config/config';
import type { ClipNames, EnemyDefinition } from '../../foundation/config/config.enemies';
import type { EnemyId } from '../../foundation/config/config.enemypool';
import type { PlaceType } from '../../foundation/config/config.placetypes';
import { QS } from '../../foundation/config/switches';
import type { Daypart } from '../../foundation/config/types';
import { roll } from '../../foundation/rng';
import { t, type TextKey } from '../../foundation/text/strings';
import { bennVan } from '../../map/earth/evszak';
import { categoryOf } from '../../quests/category';

/** The enemy of one fight. */
export interface EnemyRecord {
  id: string;
  name: string;
  /** Full health. */
  hp: number;
  model: string;
  /** Metres. */
  height: number;
  clips: ClipNames;
}

/** When a fight takes place: `date` is a "MM-DD" of the device's calendar. */
export interface FightTime {
  daypart: Daypart;
  date: string;
}

/** For a developer: this enemy awaits the player everywhere. */
const FORCED_FOE = QS.get('foe');

const definitionOf = (id: string): EnemyDefinition | undefined => CONFIG.enemies.defs[id];

/** The enemies that are defined for a type of place, and appear there at this time. */
export function enemiesFor(type: string, { daypart, date }: FightTime): string[] {
  const { enabled, byType } = CONFIG.enemies;
  if (!enabled) return [];
  const listed = new Set([...(byType['*'] ?? []), ...(byType[type as PlaceType] ?? [])]);
  return [...listed].filter((id) => {
    const enemy = definitionOf(id);
    if (!enemy) return false;
    const { dayparts = [], season } = enemy;
    return (dayparts.length === 0 || dayparts.includes(daypart)) && (!season || bennVan(date, season.from, season.to));
  });
}

/** Picks a random enemy for a battle at a type of place. */
export function pickEnemy(type: string, now: FightTime, random: () => number): EnemyRecord | undefined {
  const ids = [...new Set<string>([...CONFIG.enemyPool[categoryOf(type)], ...enemiesFor(type, now)])];
  if (ids.length === 0) return undefined;
  return enemyById(FORCED_FOE || (ids[roll([0, ids.length - 1], random)] ?? ''), random);
}

export function enemyById(id: string, random: () => number): EnemyRecord {
  const { pool } = CONFIG.enemies;
  const enemy = definitionOf(id);
  return {
    id,
    name: t((enemy?.key ?? `foe.${id}`) as TextKey),
    hp: Math.round((enemy?.hp ?? roll(pool.hp, random)) * pool.hpScale),
    model: enemy?.model ?? `${pool.modelDir}${id}.glb`,
    height: enemy?.height ?? pool.heights[id as EnemyId] ?? pool.height,
    clips: enemy?.clips ?? { ...pool.clips, ...pool.clipsBy[id as EnemyId] },
  };
}
