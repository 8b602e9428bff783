/**
 * Loads a part of the game's own code; `load` is an `import()`. Phones lose single requests, so a failed one is
 * repeated once. After that only a reload may help: many browsers remember the failure as long as the page lives.
 */
export const bringCode = <Code>(load: () => Promise<Code>): Promise<Code> => load().catch(load);
