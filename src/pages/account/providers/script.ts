const loading = new Map<string, Promise<void>>();

function load(address: string): Promise<void> {
  const script = document.createElement('script');
  script.src = address;
  return new Promise((resolve, reject) => {
    script.addEventListener('load', () => resolve());
    script.addEventListener('error', () => {
      script.remove();
      loading.delete(address);
      reject(new Error(`${address} did not load`));
    });
    document.head.append(script);
  });
}

/** Loads a provider's script, once in a run. One that did not arrive is fetched anew for the next button. */
export function loadScript(address: string): Promise<void> {
  const known = loading.get(address) ?? load(address);
  loading.set(address, known);
  return known;
}
