import { CONFIG } from '../../src/foundation/config/config';

const { nameMin, nameMax, passMin, passMax } = CONFIG.profile;

const en = {
  emailShape: 'This does not look like an e-mail address.',
  emailLong: 'This e-mail address is too long.',
  emailTaken: 'Another account uses this e-mail address.',
  nameLength: `A player name has ${nameMin} to ${nameMax} characters.`,
  nameShape: 'A name starts with a letter or a digit; letters, digits, spaces and _ . - may follow.',
  nameTaken: 'Another player bears this name.',
  passwordShort: `A password has at least ${passMin} characters.`,
  passwordLong: `A password has at most ${passMax} characters.`,
  passwordWrong: 'This is not your current password.',
  langUnknown: 'The game does not speak this language yet.',
  verifyMail: {
    subject: 'Confirm your e-mail address for Kestrine',
    text: (name: string, link: string) =>
      `Hello ${name},\n\nopen this link to confirm your e-mail address. It works once, for three days:\n\n${link}\n\nIf you have no account in Kestrine, leave this mail alone: nothing will happen.`,
  },
  newpassMail: {
    subject: 'A new password for Kestrine',
    text: (name: string, link: string) =>
      `Hello ${name},\n\nopen this link to choose a new password. It works once, for one hour:\n\n${link}\n\nIf you did not ask for it, leave this mail alone: your password stays as it is.`,
  },
};

const hu: typeof en = {
  emailShape: 'Ez nem tűnik e-mail-címnek.',
  emailLong: 'Ez az e-mail-cím túl hosszú.',
  emailTaken: 'Ezt az e-mail-címet már egy másik fiók használja.',
  nameLength: `A játékosnév ${nameMin}–${nameMax} karakterből áll.`,
  nameShape: 'A név betűvel vagy számjeggyel kezdődik; utána betű, számjegy, szóköz és _ . - jel állhat.',
  nameTaken: 'Ezt a nevet már egy másik játékos viseli.',
  passwordShort: `A jelszó legalább ${passMin} karakterből áll.`,
  passwordLong: `A jelszó legfeljebb ${passMax} karakterből áll.`,
  passwordWrong: 'Nem ez a jelenlegi jelszavad.',
  langUnknown: 'A játék ezen a nyelven még nem beszél.',
  verifyMail: {
    subject: 'Erősítsd meg az e-mail-címedet a Kestrine-ben',
    text: (name, link) =>
      `Szia, ${name}!\n\nEzzel a hivatkozással erősítheted meg az e-mail-címedet. Egyszer használható, három napig:\n\n${link}\n\nHa nincs Kestrine-fiókod, nincs teendőd: nem történik semmi.`,
  },
  newpassMail: {
    subject: 'Új jelszó a Kestrine-hez',
    text: (name, link) =>
      `Szia, ${name}!\n\nEzzel a hivatkozással választhatsz új jelszót. Egyszer használható, egy óráig:\n\n${link}\n\nHa nem te kérted, nincs teendőd: a jelszavad nem változik.`,
  },
};

/** The server's own sentences, English for a language that it doesn't speak. */
export const textsFor = (lang: string) => (lang === 'hu' ? hu : en);
export type Texts = typeof en;
