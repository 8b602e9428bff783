import type { ApiErrorCode } from '../../src/foundation/client/wire';

export interface RefusalDetails {
  fields?: Record<string, string>;
  retry_after?: number;
  reason?: string;
}

/** Thrown by a route to answer `{ error: { code, … } }` with this status. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: ApiErrorCode,
    readonly details: RefusalDetails = {},
  ) {
    super(code);
  }
}
