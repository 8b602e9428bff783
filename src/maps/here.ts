let here: string | undefined;

/** The country where the player stands, once a fix has told it. */
export const ittOrszag = (): string | undefined => here;

export const setCountryHere = (code: string): void => void (here = code);
