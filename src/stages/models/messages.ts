import type { Refusal } from './glb';

/** In the private file store, beside the country maps. */
export const MODEL_FOLDER = 'models';

/** Every request to the models worker: what it carries and what comes back. */
export interface ModelWorkerMessages {
  /** Downloads `url` into the file `nev`. */
  put: { payload: { nev: string; url: string }; answer: { bytes: number } };
  /** The size of every stored file. */
  list: { payload: object; answer: { fajlok: Record<string, number> } };
}

export type ModelWorkerType = keyof ModelWorkerMessages;

export type AnswerOf<K extends ModelWorkerType> = ModelWorkerMessages[K]['answer'];

export type ModelWorkerRequest = {
  [K in ModelWorkerType]: { id: number; type: K } & ModelWorkerMessages[K]['payload'];
}[ModelWorkerType];

export type Outcome<K extends ModelWorkerType> = ({ ok: true } & AnswerOf<K>) | Refusal;

export type ModelWorkerReply = { id: number } & Outcome<ModelWorkerType>;
