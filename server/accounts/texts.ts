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

const de: typeof en = {
  emailShape: 'Das sieht nicht nach einer E-Mail-Adresse aus.',
  emailLong: 'Diese E-Mail-Adresse ist zu lang.',
  emailTaken: 'Mit dieser E-Mail-Adresse gibt es schon ein Konto.',
  nameLength: `Ein Spielername hat ${nameMin} bis ${nameMax} Zeichen.`,
  nameShape:
    'Ein Name beginnt mit einem Buchstaben oder einer Ziffer; danach sind Buchstaben, Ziffern, Leerzeichen und _ . - erlaubt.',
  nameTaken: 'Diesen Namen trägt schon jemand.',
  passwordShort: `Ein Passwort hat mindestens ${passMin} Zeichen.`,
  passwordLong: `Ein Passwort hat höchstens ${passMax} Zeichen.`,
  passwordWrong: 'Das ist nicht dein jetziges Passwort.',
  langUnknown: 'Diese Sprache spricht das Spiel noch nicht.',
  verifyMail: {
    subject: 'Bestätige deine E-Mail-Adresse für Kestrine',
    text: (name, link) =>
      `Hallo ${name},\n\nmit diesem Link bestätigst du deine E-Mail-Adresse. Er gilt einmal, drei Tage lang:\n\n${link}\n\nWenn du kein Konto bei Kestrine hast, musst du nichts tun: Es passiert nichts.`,
  },
  newpassMail: {
    subject: 'Ein neues Passwort für Kestrine',
    text: (name, link) =>
      `Hallo ${name},\n\nmit diesem Link wählst du ein neues Passwort. Er gilt einmal, eine Stunde lang:\n\n${link}\n\nWenn du keines wolltest, musst du nichts tun: Dein Passwort bleibt, wie es ist.`,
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

const SPOKEN = new Map([
  ['de', de],
  ['hu', hu],
]);

/** The server's own sentences, English for a language that it doesn't speak. */
export const textsFor = (lang: string): Texts => SPOKEN.get(lang) ?? en;
export type Texts = typeof en;
