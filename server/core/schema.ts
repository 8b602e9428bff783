/** Covers the longest identity token; no body member of the account routes needs more. */
const MAX_LENGTH = 8192;

/**
 * The schema of a body whose members are texts. A missing member becomes an empty text; a member given as "name?" stays
 * missing. Members that aren't listed are dropped: they would take up memory while a password waits to be hashed.
 */
export function textBody(...names: string[]) {
  const text = { type: 'string', maxLength: MAX_LENGTH };
  const member = (name: string) => (name.endsWith('?') ? [name.slice(0, -1), text] : [name, { ...text, default: '' }]);
  return { body: { type: 'object', properties: Object.fromEntries(names.map(member)), additionalProperties: false } };
}
