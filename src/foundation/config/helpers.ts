import { LOCALE } from '../text/strings';
import { CONFIG } from './config';
import type { PlaceType, PlaceTypeRow } from './config.placetypes';

/** A place's own name; empty where its type's name says more. */
export function poiDisplayName(item?: { type: string; name?: string | null } | null): string {
  if (!item) return '';
  const row: PlaceTypeRow | undefined = CONFIG.poi.types[item.type as PlaceType];
  return row?.plainName ? '' : (item.name ?? '');
}

let regionNames: Intl.DisplayNames | undefined;

/** The country's name in the interface language, or its code where the platform knows none. */
export function countryName(code?: string | null): string {
  const region = (code ?? '').toUpperCase();
  if (region === '') return '';
  try {
    regionNames ??= new Intl.DisplayNames([LOCALE], { type: 'region' });
    return regionNames.of(region) ?? region;
  } catch {
    return region;
  }
}

/** The address of a country's map file, not signed yet. */
export function mapUrlFor(code: string): string {
  const { baseUrl, urlPattern } = CONFIG.maps;
  // Replacement functions, since an address may contain "$&" or the like.
  return urlPattern
    .replace('{base}', () => baseUrl.replace(/\/+$/, ''))
    .replace('{code}', () => code.toLowerCase())
    .replace('{CODE}', () => code.toUpperCase());
}

/** Whether it is day by the clock alone, for when the time of sunrise is unknown. */
export function isDaytime(date = new Date()): boolean {
  const { dayStartHour: start, dayEndHour: end } = CONFIG.daytime;
  const hour = date.getHours();
  return start <= end ? start <= hour && hour < end : hour >= start || hour < end;
}
