/** The modules of the missions, loaded anew: call `startPlayer` first. */
export const loadMissions = async () => ({
  ...(await import('./boards')),
  ...(await import('./mission')),
  ...(await import('./offers')),
  ...(await import('./store')),
  ...(await import('./tours')),
});
