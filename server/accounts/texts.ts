import { CONFIG } from '../../src/foundation/config/config';
import { LOCALES, type Locale } from '../../src/foundation/config/config.services';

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
    text: (link: string) =>
      `Hello,\n\nOpen this link to confirm your e-mail address. It works once, for three days:\n\n${link}\n\nIf you have no account in Kestrine, leave this mail alone: nothing will happen.`,
  },
  newpassMail: {
    subject: 'A new password for Kestrine',
    text: (link: string) =>
      `Hello,\n\nOpen this link to choose a new password. It works once, for one hour:\n\n${link}\n\nIf you did not ask for it, leave this mail alone: your password stays as it is.`,
  },
  newEmailMail: {
    subject: 'A new e-mail address for your account in Kestrine',
    text: (page: string) =>
      `Hello,\n\nYour account has a new e-mail address. This one stays in force until the new one is confirmed.\n\nIf it was not you, choose a new password: open the game and tap “Forgot your password?” where you sign in. That also takes the new address away.\n\n${page}\n\nIf you have no account in Kestrine, leave this mail alone.`,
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
    text: (link) =>
      `Hallo,\n\nmit diesem Link bestätigst du deine E-Mail-Adresse. Er gilt einmal, drei Tage lang:\n\n${link}\n\nWenn du kein Konto bei Kestrine hast, musst du nichts tun: Es passiert nichts.`,
  },
  newpassMail: {
    subject: 'Ein neues Passwort für Kestrine',
    text: (link) =>
      `Hallo,\n\nmit diesem Link wählst du ein neues Passwort. Er gilt einmal, eine Stunde lang:\n\n${link}\n\nWenn du keines wolltest, musst du nichts tun: Dein Passwort bleibt, wie es ist.`,
  },
  newEmailMail: {
    subject: 'Eine neue E-Mail-Adresse für dein Konto bei Kestrine',
    text: (page) =>
      `Hallo,\n\ndein Konto hat eine neue E-Mail-Adresse. Diese hier gilt weiter, bis die neue bestätigt ist.\n\nWenn du das nicht warst, wähle ein neues Passwort: Öffne das Spiel und tippe beim Anmelden auf „Passwort vergessen?“. Damit verschwindet auch die neue Adresse.\n\n${page}\n\nWenn du kein Konto bei Kestrine hast, musst du nichts tun.`,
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
    text: (link) =>
      `Szia!\n\nEzzel a hivatkozással erősítheted meg az e-mail-címedet. Egyszer használható, három napig:\n\n${link}\n\nHa nincs Kestrine-fiókod, nincs teendőd: nem történik semmi.`,
  },
  newpassMail: {
    subject: 'Új jelszó a Kestrine-hez',
    text: (link) =>
      `Szia!\n\nEzzel a hivatkozással választhatsz új jelszót. Egyszer használható, egy óráig:\n\n${link}\n\nHa nem te kérted, nincs teendőd: a jelszavad nem változik.`,
  },
  newEmailMail: {
    subject: 'Új e-mail-cím a Kestrine-fiókodhoz',
    text: (page) =>
      `Szia!\n\nA fiókodnak új e-mail-címe van. Ez a mostani addig marad érvényben, amíg az újat meg nem erősítik.\n\nHa nem te voltál, válassz új jelszót: nyisd meg a játékot, és a belépésnél koppints az „Elfelejtetted a jelszavad?” feliratra. Ezzel az új cím is eltűnik.\n\n${page}\n\nHa nincs Kestrine-fiókod, nincs teendőd.`,
  },
};

const cs: typeof en = {
  emailShape: 'Tohle nevypadá jako e-mailová adresa.',
  emailLong: 'Tahle e-mailová adresa je příliš dlouhá.',
  emailTaken: 'S touto e-mailovou adresou už existuje jiný účet.',
  nameLength: `Jméno hráče má ${nameMin} až ${nameMax} znaků.`,
  nameShape: 'Jméno začíná písmenem nebo číslicí; pak mohou následovat písmena, číslice, mezery a _ . -',
  nameTaken: 'Tohle jméno už nosí jiný hráč.',
  passwordShort: `Heslo má aspoň ${passMin} znaků.`,
  passwordLong: `Heslo má nejvýš ${passMax} znaků.`,
  passwordWrong: 'Tohle není tvoje nynější heslo.',
  langUnknown: 'Tímto jazykem hra zatím nemluví.',
  verifyMail: {
    subject: 'Potvrď svou e-mailovou adresu pro Kestrine',
    text: (link) =>
      `Ahoj,\n\ntímto odkazem potvrdíš svou e-mailovou adresu. Použít se dá jednou, do tří dnů:\n\n${link}\n\nPokud v Kestrine účet nemáš, nic nedělej: nic se nestane.`,
  },
  newpassMail: {
    subject: 'Nové heslo pro Kestrine',
    text: (link) =>
      `Ahoj,\n\ntímto odkazem si zvolíš nové heslo. Použít se dá jednou, do hodiny:\n\n${link}\n\nPokud to nebyla tvoje žádost, nic nedělej: heslo zůstane, jaké je.`,
  },
  newEmailMail: {
    subject: 'Nová e-mailová adresa pro tvůj účet v Kestrine',
    text: (page) =>
      `Ahoj,\n\ntvůj účet má novou e-mailovou adresu. Tahle platí dál, dokud nebude ta nová potvrzená.\n\nPokud to nebyla tvoje změna, zvol si nové heslo: otevři hru a při přihlášení klepni na „Zapomenuté heslo?“. Tím zmizí i nová adresa.\n\n${page}\n\nPokud v Kestrine účet nemáš, nic nedělej.`,
  },
};

const es: typeof en = {
  emailShape: 'Esto no parece una dirección de correo.',
  emailLong: 'Esta dirección de correo es demasiado larga.',
  emailTaken: 'Ya hay otra cuenta con esta dirección de correo.',
  nameLength: `Un apodo tiene de ${nameMin} a ${nameMax} caracteres.`,
  nameShape: 'Un nombre empieza por una letra o una cifra; después puede llevar letras, cifras, espacios y _ . -',
  nameTaken: 'Otra persona ya lleva este nombre.',
  passwordShort: `Una contraseña tiene al menos ${passMin} caracteres.`,
  passwordLong: `Una contraseña tiene como mucho ${passMax} caracteres.`,
  passwordWrong: 'Esta no es tu contraseña actual.',
  langUnknown: 'El juego todavía no habla este idioma.',
  verifyMail: {
    subject: 'Confirma tu dirección de correo para Kestrine',
    text: (link) =>
      `¡Hola!\n\nAbre este enlace para confirmar tu dirección de correo. Funciona una vez, durante tres días:\n\n${link}\n\nSi no tienes cuenta en Kestrine, no hagas nada: no pasará nada.`,
  },
  newpassMail: {
    subject: 'Una contraseña nueva para Kestrine',
    text: (link) =>
      `¡Hola!\n\nAbre este enlace para elegir una contraseña nueva. Funciona una vez, durante una hora:\n\n${link}\n\nSi no la has pedido, no hagas nada: tu contraseña sigue como está.`,
  },
  newEmailMail: {
    subject: 'Una nueva dirección de correo para tu cuenta de Kestrine',
    text: (page) =>
      `¡Hola!\n\nTu cuenta tiene una nueva dirección de correo. Esta sigue valiendo hasta que se confirme la nueva.\n\nSi no has sido tú, elige una contraseña nueva: abre el juego y, al iniciar sesión, toca «¿Olvidaste la contraseña?». Así desaparece también la nueva dirección.\n\n${page}\n\nSi no tienes cuenta en Kestrine, no hagas nada.`,
  },
};

const fr: typeof en = {
  emailShape: 'Cela ne ressemble pas à une adresse e-mail.',
  emailLong: 'Cette adresse e-mail est trop longue.',
  emailTaken: 'Un autre compte utilise déjà cette adresse e-mail.',
  nameLength: `Un nom de joueur compte de ${nameMin} à ${nameMax} caractères.`,
  nameShape: 'Un nom commence par une lettre ou un chiffre ; ensuite, lettres, chiffres, espaces et _ . - sont permis.',
  nameTaken: 'Quelqu’un d’autre porte déjà ce nom.',
  passwordShort: `Un mot de passe compte au moins ${passMin} caractères.`,
  passwordLong: `Un mot de passe compte au plus ${passMax} caractères.`,
  passwordWrong: 'Ce n’est pas ton mot de passe actuel.',
  langUnknown: 'Le jeu ne parle pas encore cette langue.',
  verifyMail: {
    subject: 'Confirme ton adresse e-mail pour Kestrine',
    text: (link) =>
      `Bonjour,\n\nOuvre ce lien pour confirmer ton adresse e-mail. Il fonctionne une seule fois, pendant trois jours :\n\n${link}\n\nSi tu n’as pas de compte sur Kestrine, ne fais rien : il ne se passera rien.`,
  },
  newpassMail: {
    subject: 'Un nouveau mot de passe pour Kestrine',
    text: (link) =>
      `Bonjour,\n\nOuvre ce lien pour choisir un nouveau mot de passe. Il fonctionne une seule fois, pendant une heure :\n\n${link}\n\nSi tu n’as rien demandé, ne fais rien : ton mot de passe ne change pas.`,
  },
  newEmailMail: {
    subject: 'Une nouvelle adresse e-mail pour ton compte Kestrine',
    text: (page) =>
      `Bonjour,\n\nTon compte a une nouvelle adresse e-mail. Celle-ci reste valable jusqu’à ce que la nouvelle soit confirmée.\n\nSi ce n’était pas toi, choisis un nouveau mot de passe : ouvre le jeu et, à la connexion, touche « Mot de passe oublié ? ». La nouvelle adresse disparaîtra aussi.\n\n${page}\n\nSi tu n’as pas de compte sur Kestrine, ne fais rien.`,
  },
};

const it: typeof en = {
  emailShape: 'Questo non sembra un indirizzo e-mail.',
  emailLong: 'Questo indirizzo e-mail è troppo lungo.',
  emailTaken: 'Un altro account usa già questo indirizzo e-mail.',
  nameLength: `Un nome di gioco ha da ${nameMin} a ${nameMax} caratteri.`,
  nameShape: 'Un nome comincia con una lettera o una cifra; poi possono seguire lettere, cifre, spazi e _ . -',
  nameTaken: 'Qualcun altro porta già questo nome.',
  passwordShort: `Una password ha almeno ${passMin} caratteri.`,
  passwordLong: `Una password ha al massimo ${passMax} caratteri.`,
  passwordWrong: 'Questa non è la tua password attuale.',
  langUnknown: 'Il gioco non parla ancora questa lingua.',
  verifyMail: {
    subject: 'Conferma il tuo indirizzo e-mail per Kestrine',
    text: (link) =>
      `Ciao,\n\napri questo link per confermare il tuo indirizzo e-mail. Funziona una volta sola, per tre giorni:\n\n${link}\n\nSe non hai un account su Kestrine, non fare nulla: non succederà niente.`,
  },
  newpassMail: {
    subject: 'Una nuova password per Kestrine',
    text: (link) =>
      `Ciao,\n\napri questo link per scegliere una nuova password. Funziona una volta sola, per un’ora:\n\n${link}\n\nSe non l’hai chiesta tu, non fare nulla: la tua password resta com’è.`,
  },
  newEmailMail: {
    subject: 'Un nuovo indirizzo e-mail per il tuo account Kestrine',
    text: (page) =>
      `Ciao,\n\nil tuo account ha un nuovo indirizzo e-mail. Questo resta valido finché quello nuovo non è confermato.\n\nSe non l’hai cambiato tu, scegli una nuova password: apri il gioco e, quando accedi, tocca «Password dimenticata?». Così sparisce anche il nuovo indirizzo.\n\n${page}\n\nSe non hai un account su Kestrine, non fare nulla.`,
  },
};

const pl: typeof en = {
  emailShape: 'To nie wygląda na adres e-mail.',
  emailLong: 'Ten adres e-mail jest za długi.',
  emailTaken: 'Inne konto używa już tego adresu e-mail.',
  nameLength: `Nazwa gracza ma od ${nameMin} do ${nameMax} znaków.`,
  nameShape: 'Nazwa zaczyna się od litery lub cyfry; dalej mogą stać litery, cyfry, spacje oraz _ . -',
  nameTaken: 'Ktoś inny nosi już tę nazwę.',
  passwordShort: `Hasło ma co najmniej ${passMin} znaków.`,
  passwordLong: `Hasło ma najwyżej ${passMax} znaków.`,
  passwordWrong: 'To nie jest twoje obecne hasło.',
  langUnknown: 'Gra nie mówi jeszcze w tym języku.',
  verifyMail: {
    subject: 'Potwierdź swój adres e-mail w Kestrine',
    text: (link) =>
      `Cześć!\n\nOtwórz ten link, aby potwierdzić swój adres e-mail. Można go użyć raz, w ciągu trzech dni:\n\n${link}\n\nJeśli nie masz konta w Kestrine, nie rób nic: nic się nie stanie.`,
  },
  newpassMail: {
    subject: 'Nowe hasło do Kestrine',
    text: (link) =>
      `Cześć!\n\nOtwórz ten link, aby wybrać nowe hasło. Można go użyć raz, w ciągu godziny:\n\n${link}\n\nJeśli to nie twoja prośba, nie rób nic: hasło się nie zmieni.`,
  },
  newEmailMail: {
    subject: 'Nowy adres e-mail dla twojego konta w Kestrine',
    text: (page) =>
      `Cześć!\n\nTwoje konto ma nowy adres e-mail. Ten pozostaje ważny, dopóki nowy nie zostanie potwierdzony.\n\nJeśli to nie twoja zmiana, wybierz nowe hasło: otwórz grę i przy logowaniu dotknij „Nie pamiętasz hasła?”. Wtedy zniknie też nowy adres.\n\n${page}\n\nJeśli nie masz konta w Kestrine, nie rób nic.`,
  },
};

const sk: typeof en = {
  emailShape: 'Toto nevyzerá ako e-mailová adresa.',
  emailLong: 'Táto e-mailová adresa je príliš dlhá.',
  emailTaken: 'S touto e-mailovou adresou už existuje iný účet.',
  nameLength: `Meno v hre má ${nameMin} až ${nameMax} znakov.`,
  nameShape: 'Meno sa začína písmenom alebo číslicou; potom môžu nasledovať písmená, číslice, medzery a _ . -',
  nameTaken: 'Toto meno už nosí iný hráč.',
  passwordShort: `Heslo má aspoň ${passMin} znakov.`,
  passwordLong: `Heslo má najviac ${passMax} znakov.`,
  passwordWrong: 'Toto nie je tvoje terajšie heslo.',
  langUnknown: 'Týmto jazykom hra zatiaľ nehovorí.',
  verifyMail: {
    subject: 'Potvrď svoju e-mailovú adresu pre Kestrine',
    text: (link) =>
      `Ahoj,\n\ntýmto odkazom potvrdíš svoju e-mailovú adresu. Použiť sa dá raz, do troch dní:\n\n${link}\n\nAk v Kestrine účet nemáš, nerob nič: nič sa nestane.`,
  },
  newpassMail: {
    subject: 'Nové heslo pre Kestrine',
    text: (link) =>
      `Ahoj,\n\ntýmto odkazom si zvolíš nové heslo. Použiť sa dá raz, do hodiny:\n\n${link}\n\nAk to nebola tvoja žiadosť, nerob nič: heslo zostane, aké je.`,
  },
  newEmailMail: {
    subject: 'Nová e-mailová adresa pre tvoj účet v Kestrine',
    text: (page) =>
      `Ahoj,\n\ntvoj účet má novú e-mailovú adresu. Táto platí ďalej, kým nebude potvrdená tá nová.\n\nAk to nebola tvoja zmena, zvoľ si nové heslo: otvor hru a pri prihlásení ťukni na „Nepamätáš si heslo?“. Tým zmizne aj nová adresa.\n\n${page}\n\nAk v Kestrine účet nemáš, nerob nič.`,
  },
};

const TEXTS: Record<Locale, Texts> = { cs, de, en, es, fr, hu, it, pl, sk };

/** The language to write in: `lang`, or English if the game doesn't have that language. */
export const knownLocale = (lang: string): Locale => LOCALES.find((code) => code === lang) ?? 'en';

/** The server's own texts in this language. */
export const textsFor = (lang: string): Texts => TEXTS[knownLocale(lang)];
export type Texts = typeof en;
