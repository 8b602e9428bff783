/** The missions as this device runs them, after `startPlayer`. */
export const loadMissions = async () => ({
  ...(await import('./boards')),
  ...(await import('./mission')),
  ...(await import('./offers')),
  ...(await import('./store')),
  ...(await import('./tours')),
});
