import type { t as textOf } from '../../foundation/text/strings';

/** The message for each field that has a problem. Without any, the form may be sent. */
export type FormProblems = Partial<Record<string, string>>;

/** Lengths in UTF-16 code units. */
export interface FormLimits {
  nameMin?: number;
  nameMax?: number;
  passMin?: number;
  passMax?: number;
  emailMax?: number;
}

type Texts = typeof textOf;

/**
 * Shared with the server, which has the last word. Combining marks are allowed, since many scripts write vowels with
 * them. The pattern refuses what makes two names look alike (invisible characters, marks that fit any script, a doubled
 * mark), and what hides the text beside it (four marks in a row, marks that enclose a letter).
 */
export const NAME_SHAPE =
  /^(?!.*(?:\p{Default_Ignorable_Code_Point}|\p{sc=Inherited}|\p{Me}|(\p{M})\1|\p{Mn}{4}))[\p{L}\p{N}][\p{L}\p{M}\p{N} _.-]*$/u;
const LABEL = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?';
export const EMAIL_SHAPE = new RegExp(`^[a-z0-9.!#$%&'*+/=?^_\`{|}~-]{1,64}@${LABEL}(?:\\.${LABEL})+$`, 'i');

function addressProblem(email: string, limits: FormLimits, t: Texts): string | undefined {
  const address = email.trim();
  if (address === '') return t('reg.errEmailEmpty');
  if (!EMAIL_SHAPE.test(address)) return t('reg.errEmailBad');
  return address.length > (limits.emailMax || 190) ? t('reg.errEmailLong') : undefined;
}

function nameProblem(text: string, limits: FormLimits, t: Texts): string | undefined {
  const name = text.trim();
  const min = limits.nameMin || 3;
  const max = limits.nameMax || 20;
  if (name === '') return t('reg.errNameEmpty');
  if (name.length < min || name.length > max) return t('reg.errNameLen', { min, max });
  return NAME_SHAPE.test(name) ? undefined : t('reg.errNameChars');
}

function passwordProblem(pass: string, limits: FormLimits, t: Texts): string | undefined {
  const min = limits.passMin || 8;
  if (pass === '') return t('reg.errPassEmpty');
  if (pass.length < min) return t('reg.errPassShort', { min });
  return pass.length > (limits.passMax || 200) ? t('reg.errPassLong') : undefined;
}

function dropEmpty(problems: Record<string, string | undefined | false>): FormProblems {
  return Object.fromEntries(Object.entries(problems).filter((entry): entry is [string, string] => Boolean(entry[1])));
}

/** The repetition is checked only once the password itself is valid, so that one slip gives one message. */
export function newPassword(pass: string, pass2: string, limits: FormLimits, t: Texts): FormProblems {
  const password = passwordProblem(pass, limits, t);
  return dropEmpty({ password, password2: !password && pass !== pass2 && t('reg.errPassMismatch') });
}

/** What everybody chooses for a new account. */
export interface DetailValues {
  name: string;
  lang: string;
  consent: boolean;
}

const choiceProblems = ({ lang, consent }: DetailValues, t: Texts): FormProblems =>
  dropEmpty({ lang: !lang && t('reg.errLang'), consent: !consent && t('reg.errConsent') });

export const detailProblems = (values: DetailValues, limits: FormLimits, t: Texts): FormProblems => ({
  ...dropEmpty({ name: nameProblem(values.name, limits, t) }),
  ...choiceProblems(values, t),
});

export interface RegisterValues extends DetailValues {
  email: string;
  pass: string;
  pass2: string;
}

export const registerProblems = (values: RegisterValues, limits: FormLimits, t: Texts): FormProblems => ({
  ...dropEmpty({ email: addressProblem(values.email, limits, t), name: nameProblem(values.name, limits, t) }),
  ...newPassword(values.pass, values.pass2, limits, t),
  ...choiceProblems(values, t),
});

export const emailProblems = (
  values: { email: string; password: string },
  limits: FormLimits,
  t: Texts,
): FormProblems =>
  dropEmpty({
    email: addressProblem(values.email, limits, t),
    // An old account's password may be shorter than today's.
    password: !values.password && t('account.errPassNeeded'),
  });

export function passwordProblems(
  values: { current: string; pass: string; pass2: string },
  limits: FormLimits,
  t: Texts,
): FormProblems {
  const { current, pass, pass2 } = values;
  const problems = newPassword(pass, pass2, limits, t);
  if (!current) return { ...problems, current: t('account.errCurrentNeeded') };
  return problems.password || pass !== current ? problems : { password: t('account.errSamePass') };
}
