let here: string | undefined;

/** The country that the player is in; unknown before the first GPS fix. */
export const ittOrszag = (): string | undefined => here;

export const setCountryHere = (code: string): void => void (here = code);
