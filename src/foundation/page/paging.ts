import { t } from '../text/strings';
import { button, element } from './element';

export interface PagerOptions<Row> {
  /** The rows that are known already, newest first. */
  rows: readonly Row[];
  /** Adds the rows to the box, below those that it has already. */
  render: (rows: readonly Row[], box: HTMLElement) => void;
  /** Rows per page. */
  page?: number;
  /** Shows the next known rows as soon as the end of the list comes into sight, without a press. */
  growsOnScroll?: boolean;
  /** Asks the server for rows older than `oldest`. Absent if the server can't have any. */
  older?: (oldest: Row | undefined) => Promise<readonly Row[] | null | undefined>;
  /** Shown when there is no row at all. */
  empty?: string;
}

export interface PagerHandle<Row> {
  /** Replaces the known rows, and shows as many as before. */
  renew: (rows: readonly Row[]) => void;
}

const idOf = (row: unknown) => (row as { id?: unknown } | null)?.id;

/** A list with a button at its end, which shows the known rows page by page and then asks for older ones. */
export function pager<Row>(host: HTMLElement, options: PagerOptions<Row>): PagerHandle<Row> {
  const { render, older } = options;
  const page = Math.max(1, options.page || 20);
  const rows = [...options.rows];
  const box = element('div');
  const foot = element('div', { class: 'more-row' });
  const more = button(t('more.load'), step, { class: 'more-btn' });
  let shown = Math.min(page, rows.length);
  let done = !older;
  let busy = false;

  function paint() {
    box.replaceChildren();
    if (rows.length > 0) render(rows.slice(0, shown), box);
    else box.append(element('p', { class: 'menu-hint' }, options.empty ?? t('more.empty')));
    paintFoot();
  }

  function paintFoot() {
    const isHeld = document.activeElement === more;
    foot.replaceChildren(...footing());
    if (isHeld) (more.isConnected ? more : host.closest<HTMLElement>('[tabindex]'))?.focus({ preventScroll: true });
  }

  function footing(): HTMLElement[] {
    if (busy) return [element('span', { class: 'loading-ring' })];
    if (rows.length === 0 || (done && shown === rows.length)) return [];
    return [more];
  }

  function showMore() {
    const before = shown;
    shown = Math.min(shown + page, rows.length);
    if (shown > before) render(rows.slice(before, shown), box);
    paintFoot();
  }

  async function step() {
    if (shown < rows.length) {
      showMore();
      return;
    }
    if (done || busy) return;
    busy = true;
    paintFoot();
    const fetched = await fetchOlder();
    busy = false;
    // Pages may overlap, and a row shown twice would read as an event that happened twice.
    const known = new Set(rows.map(idOf));
    const fresh = fetched.filter((row) => idOf(row) === undefined || !known.has(idOf(row)));
    done = fresh.length === 0;
    rows.push(...fresh);
    showMore();
  }

  async function fetchOlder(): Promise<readonly Row[]> {
    try {
      return (await older?.(rows.at(-1))) ?? [];
    } catch {
      return [];
    }
  }

  if (options.growsOnScroll) {
    const atEnd = ([foot]: IntersectionObserverEntry[]) => foot?.isIntersecting && shown < rows.length && showMore();
    new IntersectionObserver(atEnd).observe(foot);
  }
  host.append(box, foot);
  paint();
  return {
    renew(known) {
      rows.splice(0, rows.length, ...known);
      shown = Math.min(Math.max(page, shown), rows.length);
      paint();
    },
  };
}
