interface Sound {
  /** Steady, or gliding from the first to the second. */
  hz: number | readonly [from: number, to: number];
  seconds: number;
  /** The gain at its loudest; from there it dies away. */
  level: number;
  /** Seconds until it is loudest. */
  rise?: number;
  /** Seconds after the effect's start. */
  at?: number;
}

export type Layer = Sound & ({ tone: OscillatorType } | { noise: BiquadFilterType; q?: number });

const TONE_RISE = 0.01;
/** As good as silent: an exponential fall never reaches 0. */
const SILENT = 0.0001;

/** White noise that thins out towards its end. */
function noise(context: BaseAudioContext, seconds: number): AudioBufferSourceNode {
  const length = Math.max(1, Math.floor(context.sampleRate * seconds));
  const buffer = new AudioBuffer({ length, sampleRate: context.sampleRate });
  const samples = buffer.getChannelData(0);
  for (let i = 0; i < length; i++) samples[i] = (Math.random() * 2 - 1) * (1 - i / length);
  return new AudioBufferSourceNode(context, { buffer });
}

/**
 * Plays layers into `to`. Those that start later are scheduled on the context's clock, which stands still until the
 * device lets the game sound.
 */
export function play(context: BaseAudioContext, to: AudioNode, layers: readonly Layer[]): void {
  for (const layer of layers) {
    const start = context.currentTime + (layer.at ?? 0);
    const end = start + layer.seconds;
    const [from, glide] = typeof layer.hz === 'number' ? [layer.hz] : layer.hz;
    const pitch = (frequency: AudioParam) => {
      frequency.setValueAtTime(from, start);
      if (glide) frequency.exponentialRampToValueAtTime(glide, end);
    };

    const gain = new GainNode(context, { gain: 0 });
    const rise = layer.rise ?? ('tone' in layer ? TONE_RISE : 0);
    gain.gain.setValueAtTime(rise ? SILENT : layer.level, start);
    if (rise) gain.gain.linearRampToValueAtTime(layer.level, start + rise);
    gain.gain.exponentialRampToValueAtTime(SILENT, end);
    gain.connect(to);

    if ('tone' in layer) {
      const source = new OscillatorNode(context, { type: layer.tone });
      pitch(source.frequency);
      source.connect(gain);
      source.start(start);
      source.stop(end);
    } else {
      const filter = new BiquadFilterNode(context, { type: layer.noise, Q: layer.q ?? 1 });
      pitch(filter.frequency);
      const source = noise(context, layer.seconds);
      source.connect(filter).connect(gain);
      source.start(start);
    }
  }
}
