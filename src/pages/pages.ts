// All that `openPage` can open, loaded as one chunk.
export { showMessages } from './inbox/inbox';
export { openForBuying } from './market/market';
export { showCredits } from './menu/credits';
export { openMenu } from './menu/menu';
export { showProfile } from './profile/profile';
