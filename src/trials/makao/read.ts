import { asText, isRecord } from '../../foundation/stored';
import { type Card, kod, lapKodbol, SZINEK } from './kartya';
import type { MakaoState, Side } from './makao';

const readCards = (stored: unknown): Card[] =>
  Array.isArray(stored)
    ? stored.flatMap((card) => (isRecord(card) ? (lapKodbol(asText(card.r) + asText(card.s)) ?? []) : []))
    : [];

const readSide = (stored: unknown): Side | undefined => (stored === 'en' || stored === 'ellen' ? stored : undefined);

/** Reads a stored game. Returns undefined if it is damaged, as when a card is missing. */
export function readState(stored: unknown): MakaoState | undefined {
  if (!isRecord(stored)) return undefined;
  const [pakli, dobott, en, ellen] = [stored.pakli, stored.dobott, stored.en, stored.ellen].map(readCards) as [
    Card[],
    Card[],
    Card[],
    Card[],
  ];
  const kov = readSide(stored.kov);
  const isWhole = new Set([...pakli, ...dobott, ...en, ...ellen].map(kod)).size === 52;
  if (!isWhole || !kov || dobott.length === 0) return undefined;
  const mondta = isRecord(stored.mondta) ? stored.mondta : {};
  return {
    pakli,
    dobott,
    en,
    ellen,
    kov,
    buntetes: Math.max(0, Math.round(Number(stored.buntetes) || 0)),
    kertSzin: SZINEK.find((suit) => suit === stored.kertSzin) ?? null,
    mondta: { en: mondta.en === true, ellen: mondta.ellen === true },
    huzott: stored.huzott === true,
    vege: readSide(stored.vege) ?? null,
  };
}
