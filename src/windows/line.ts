import { CONFIG } from '../foundation/config/config';
import { nyugodtAblak } from './calm';

/** A window that opens by itself. */
export interface Waiting {
  /** Whether it has something to show, or may soon have. Those behind it in the line wait meanwhile. */
  waits: () => boolean;
  /** False keeps it in the line although its turn has come. */
  ready?: () => boolean;
  open: () => void;
}

interface Place {
  /** Milliseconds that it waits at least. */
  after: number;
  /** Opens over the menu or a page too, when it is ready. */
  anytime?: boolean;
}

const { sysmsgDelayMs } = CONFIG.gameState;

/** Who goes first when several wait. */
const LINE = {
  tutorial: { after: 700 },
  login: { after: 800, anytime: true },
  gift: { after: 0, anytime: true },
  system: { after: sysmsgDelayMs },
  safety: { after: sysmsgDelayMs + 1500 },
  rank: { after: 700 },
  level: { after: 700 },
  position: { after: 0 },
} as const satisfies Record<string, Place>;

type Name = keyof typeof LINE;

/** How long the player must have been left in peace. */
const CALM_MS = 700;
const LOOK_MS = 250;

const NAMES = Object.keys(LINE) as Name[];

const line = new Map<Name, Waiting & { since?: number | undefined }>();
let calmSince: number | undefined;
let timer: ReturnType<typeof setInterval> | undefined;

/** Gives a window its place in the line, for the rest of the run. */
export function joinLine(name: Name, waiting: Waiting): void {
  line.set(name, { ...waiting });
  timer ??= setInterval(look, LOOK_MS);
}

/** Opens the first window that waits, if this is its moment. One at a time: an open window ends the calm. */
function look(): void {
  const now = performance.now();
  calmSince = !document.hidden && nyugodtAblak() ? (calmSince ?? now) : undefined;
  for (const name of NAMES) {
    const waiting = line.get(name);
    if (!waiting) continue;
    waiting.since = waiting.waits() ? (waiting.since ?? now) : undefined;
  }
  const first = NAMES.find((name) => line.get(name)?.since !== undefined);
  const next = first && line.get(first);
  if (!first || !next || document.hidden) return;
  const { after, anytime = false }: Place = LINE[first];
  const isCalm = anytime || (calmSince !== undefined && now - calmSince >= CALM_MS);
  if (!isCalm || now - (next.since ?? now) < after || next.ready?.() === false) return;
  next.since = undefined;
  next.open();
}
