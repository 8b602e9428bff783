import type { ChronicleWireRow } from '../foundation/client/wire';
import { isRecord } from '../foundation/stored';
import type { ChronicleRow } from '../game/chronicle/exchange';

export const toWire = ({ place, ...row }: ChronicleRow) => ({ ...row, key: place });

const fromWire = ({ key, at, ...row }: ChronicleWireRow): ChronicleRow => ({
  ...row,
  place: key,
  at: Date.parse(at) || Date.now(),
});

/** The rows of the chronicle in an answer. */
export const rowsOf = (answer: unknown): ChronicleRow[] =>
  isRecord(answer) && Array.isArray(answer.rows) ? (answer.rows as ChronicleWireRow[]).map(fromWire) : [];
