import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import './introfog.css';

/** How late the fade may report its end before the fog is removed anyway. */
const FADE_SLACK_MS = 400;

export interface IntroFogWatch {
  /** Whether the marker stands where the player is. */
  isPlaced: () => boolean;
  /** Called when the fog may lift: the tiles must be checked again, or a player who stands still stays in the fog. */
  onMayLift: () => void;
}

/** The light fog over the whole map, from its first frame until the player's surroundings are drawn. Shown once. */
export class IntroFog {
  private readonly block = element('div', { id: 'intro-fog', attributes: { hidden: true } });
  private standing = false;
  private mayLift = false;

  constructor(
    host: HTMLElement,
    private readonly watch: IntroFogWatch,
  ) {
    host.append(this.block);
  }

  /** Whether the fog hides the whole map. */
  get isThick(): boolean {
    return this.standing;
  }

  show(): void {
    const { enabled, minMs, maxMs, fadeMs } = CONFIG.introFog;
    if (!enabled) return;
    this.block.style.setProperty('--intro-fog-ms', `${fadeMs}ms`);
    this.block.hidden = false;
    this.standing = true;
    setTimeout(() => {
      this.mayLift = true;
      this.watch.onMayLift();
    }, minMs);
    setTimeout(() => this.lift(), maxMs);
  }

  /** Lifts the fog if it has stood long enough, the marker is in place and everything near the player is drawn. */
  check(nearReady: boolean): void {
    if (this.mayLift && nearReady && this.watch.isPlaced()) this.lift();
  }

  lift(): void {
    if (!this.standing) return;
    this.standing = false;
    const clear = () => {
      this.block.hidden = true;
      this.block.classList.remove('lift');
    };
    this.block.addEventListener('transitionend', clear);
    setTimeout(clear, CONFIG.introFog.fadeMs + FADE_SLACK_MS);
    this.block.classList.add('lift');
  }
}
