import { storedRecord } from '../stored';
import { QS } from './switches';

const appleWeb = storedRecord({ name: 'appleWeb', read: String, text: true });

/** Whether Apple's sign-in is offered in the browser. The query's choice is stored, since a reload loses the query. */
export function appleWebProba(): boolean {
  const choice = QS.get('apple');
  if (choice === '1' || choice === '0') appleWeb.set(choice);
  return appleWeb.get() === '1';
}
