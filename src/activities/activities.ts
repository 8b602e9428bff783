import { placeBars } from '../quests/catalogue';
import { barOf, type DailyActivity } from './daily/bar';
import { fishing } from './fishing/fishing';
import { handcar } from './handcar/handcar';
import { harvest } from './harvest/harvest';
import { maze } from './maze/maze';
import { woodcutting } from './woodcutting/woodcutting';

/** The daily activities, in the order in which a place's card shows their bars. */
const DAILY: readonly DailyActivity[] = [maze, ...fishing, woodcutting, harvest, handcar];

export const wireActivities = (): void => void placeBars.push(...DAILY.map(barOf));
