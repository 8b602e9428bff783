/**
 * Brings a part of the game's own code, `load` being an `import()`. A phone loses single requests, so what doesn't come
 * is asked for once more. After that only a new page may help: many browsers remember the failure as long as the page
 * lives.
 */
export const bringCode = <Code>(load: () => Promise<Code>): Promise<Code> => load().catch(load);
