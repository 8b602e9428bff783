/** Covers the longest identity token; no body member of the account routes needs more. */
const MAX_LENGTH = 8192;

/** The schema of a body of texts. A missing member is empty, members that aren't named are ignored. */
export function textBody(...names: string[]) {
  const member = { type: 'string', default: '', maxLength: MAX_LENGTH };
  return { body: { type: 'object', properties: Object.fromEntries(names.map((name) => [name, member])) } };
}
