/*
 * Turns a number and a kind of way into a Hungarian street name, the same one each time. The
 * number picks the first word by a stride through the list, and the count of full passes through
 * the list picks the ending.
 */
import type { WayName } from '../ground/ways';

/**
 * The order and length of this list decide every name, so adding or moving a word renames streets.
 */
const WORDS = `
  Akác Almafa Alkony Ács Árok Bagoly Barázda Barka Bástya Berek Berkenye Bodza Bognár Boglárka Borbély Borostyán Borz
  Búza Búzavirág Cinege Cinke Cipész Csalogány Csap Csengő Cserép Cserfa Cseresznye Csiga Csillag Csipke Csizmadia
  Csónak Csörgő Dália Daru Délibáb Diófa Dob Domb Eperfa Erdész Esthajnal Égerfa Fagyal Fazekas Fecske Fenyves Fogoly
  Forrás Fácán Fáklya Fülemüle Fürj Füvész Fűzfa Galagonya Galamb Gát Gazda Gerle Gesztenye Gém Gólya Gyertyán
  Gyöngyvirág Gyümölcs Hajnal Halász Hangya Harang Harkály Harmat Hársfa Határ Hegyalja Híd Holló Homok Hóvirág Huszár
  Ibolya Íjász Írisz Jázmin Jegenye Juhar Juhász Kagyló Kakukk Kalapos Kankalin Kaptár Karám Kádár Kerekes Kerék
  Keskeny Kikelet Kígyó Kilátó Kosár Kökény Kökörcsin Kötélverő Kővágó Kút Lakatos Lant Levendula Liget Liliom Lovarda
  Lóhere Lucerna Lugas Madár Major Mandula Margaréta Mező Méhész Mécses Mérleg Mogyoró Molnár Muskátli Nap Napraforgó
  Nádas Nárcisz Nefelejcs Nyárfa Nyereg Nyírfa Nyúl Orgona Ökörszem Őrtorony Őszirózsa Őz Pacsirta Páfrány Patak Patkó
  Pásztor Pék Pipacs Pitypang Posztós Présház Puttony Rákász Repce Rezeda Rét Rigó Rozmaring Rózsa Rövid Sajka Sarló Sas
  Sárgarigó Seregély Som Sugár Szabó Szamóca Szappanos Szarka Szegfű Szekér Szél Szérű Szilfa Szilvás Szitakötő
  Szíjgyártó Szőlő Szövő Szűcs Takács Tarló Tavasz Tárogató Téglaégető Tímár Tölgyfa Tövis Tulipán Tücsök Üveges Vadász
  Vadrózsa Varga Vásár Vércse Viola Völgy Zápor Zsálya Zsellér Zsindely`
  .trim()
  .split(/\s+/);

/** Last words that only these kinds of streets get, so that no other kind makes the same names. */
const ENDINGS: Partial<Record<WayName, string[]>> = {
  livingStreet: ['köz', 'sor'],
  pedestrian: ['sétány'],
};

/** Each number gives another name until all are used; neighbouring numbers give names far apart in the alphabet. */
export function hungarianStreet(number: number, kind: WayName): string {
  const endings = ENDINGS[kind] ?? ['utca', 'út', 'dűlő'];
  // The stride of 73 is prime, so it reaches every word unless the list's length is a multiple of
  // 73. For an ordinary street, 0 gives "Akác utca" and 1 gives "Hársfa utca"; the second pass
  // ends in "út". Pedestrian streets have one ending, so they repeat after one pass.
  return `${WORDS[(number * 73) % WORDS.length]} ${endings[Math.floor(number / WORDS.length) % endings.length]}`;
}
