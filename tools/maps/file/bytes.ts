/** A growing buffer that writes numbers in the formats of a map file; those of fixed width are big-endian. */
export class Bytes {
  #data = new Uint8Array(256);
  length = 0;

  get data(): Uint8Array {
    return this.#data.subarray(0, this.length);
  }

  #reserve(count: number): DataView {
    if (this.length + count > this.#data.length) {
      const larger = new Uint8Array(Math.max(this.length + count, this.#data.length * 2));
      larger.set(this.data);
      this.#data = larger;
    }
    this.length += count;
    return new DataView(this.#data.buffer, this.length - count, count);
  }

  u8(value: number): void {
    this.#reserve(1).setUint8(0, value);
  }

  u16(value: number): void {
    this.#reserve(2).setUint16(0, value);
  }

  u32(value: number): void {
    this.#reserve(4).setUint32(0, value);
  }

  s32(value: number): void {
    this.#reserve(4).setInt32(0, value);
  }

  u40(value: number): void {
    this.u8(Math.floor(value / 2 ** 32));
    this.u32(value % 2 ** 32);
  }

  u64(value: number): void {
    this.#reserve(8).setBigUint64(0, BigInt(value));
  }

  f32(value: number): void {
    this.#reserve(4).setFloat32(0, value);
  }

  /** Seven bits a byte, the lowest first; the high bit says that more follow. */
  varUnsigned(value: number): void {
    let rest = value;
    for (; rest > 0x7f; rest = Math.floor(rest / 128)) this.u8((rest % 128) | 0x80);
    this.u8(rest);
  }

  /** Like `varUnsigned`, but the last byte holds six bits and, at 0x40, the sign. */
  varSigned(value: number): void {
    let rest = Math.abs(value);
    for (; rest > 0x3f; rest = Math.floor(rest / 128)) this.u8((rest % 128) | 0x80);
    this.u8(rest | (value < 0 ? 0x40 : 0));
  }

  raw(bytes: Uint8Array): void {
    this.#reserve(bytes.length);
    this.#data.set(bytes, this.length - bytes.length);
  }

  text(value: string): void {
    const encoded = new TextEncoder().encode(value);
    this.varUnsigned(encoded.length);
    this.raw(encoded);
  }
}
