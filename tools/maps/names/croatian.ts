import type { WayName } from '../ground/ways';

/** With "ulica" as they stand; with "prolaz" and "put" the last letter changes. */
const ADJECTIVES = `
  Bačvarska Bademova Barkarska Bijela Borova Bunarska Cvjetna Česminova Čempresna Duga Donja Dubrovačka Dupinska Gajeva
  Galebova Glagoljaška Gornja Hrastova Istočna Jasenova Jedrarska Jorgovanska Južna Kamena Kapetanska Kaštelanska
  Klesarska Konopljarska Koraljna Kovačka Kratka Krojačka Krušvarska Lavandina Ljetna Lončarska Lovorova Lučka Lumbarska
  Magarećka Maslinska Mala Medarska Mirna Mlinarska Mornarska Mramorna Naranče Nova Obrtnička Oleandrova Opančarska
  Orlovska Ovčarska Pekarska Pelinova Pjeskovita Pomorska Postolarska Potočna Povrtlarska Pučka Ribarska Ružina
  Ružmarinova Sjeverna Skladišna Smokvina Solarska Sokolska Stara Stolarska Strma Sunčana Svjetioničarska Tamarisova
  Tesarska Tiha Tkalačka Topla Trnova Uljarska Uska Užarska Vapnenička Velika Vidikovačka Vinogradska Vjetrena Vrtna
  Zapadna Zelena Zidarska Zlatna Zvonarska`
  .trim()
  .split(/\s+/);
