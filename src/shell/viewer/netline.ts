import { enabled } from '../../foundation/client/api';
import { online, probe } from '../../foundation/client/auth';
import { listen } from '../../foundation/events';
import { t } from '../../foundation/text/strings';
import { onForeground } from '../../platform/platform';
import { mapNote } from '../../windows/status';
import { placesChanged } from '../../places/list/list';
import './netline.css';

/** The shortest time between two checks, however often the player leaves the game and comes back. */
const PROBE_GAP_MS = 1500;
const RECHECK_MS = 15_000;

let netProbe: Promise<void> | undefined;
let netProbeAt = -Infinity;

const note = mapNote('net-note', { hidden: true });

/** Shows a note while the game server can't be reached. */
function paintNetNote(): void {
  if (!note.isConnected) document.body.append(note);
  note.textContent = t('net.offline');
  note.hidden = !enabled() || online();
}

/** Checks whether the game server answers. Returns the check that is running, if any. */
function checkNet(): Promise<void> | undefined {
  if (!enabled()) {
    paintNetNote();
    return undefined;
  }
  if (netProbe || Date.now() - netProbeAt < PROBE_GAP_MS) return netProbe;
  netProbeAt = Date.now();
  netProbe = probe()
    .catch(() => false)
    .then(() => {
      netProbe = undefined;
      // Places show only while the server can tell whose they are.
      placesChanged();
      paintNetNote();
    });
  return netProbe;
}

/** Watches the connection to the game server. */
export function watchNet(): void {
  listen('kestrine:auth', paintNetNote);
  onForeground(() => void checkNet());
  paintNetNote();
  void checkNet();
  // Nothing tells the game that the server is back, and until the game finds out, the map lacks its places.
  setInterval(() => !document.hidden && !online() && void checkNet(), RECHECK_MS);
}
