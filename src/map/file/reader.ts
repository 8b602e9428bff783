const TEXT = new TextDecoder();
const SHORT_TEXT = 8;
const FLOAT = new DataView(new ArrayBuffer(4));

/** A cursor over bytes that knows the number and text encodings of map files. */
export class Reader {
  readonly buf: Uint8Array;
  pos: number;
  /**
   * Where reading stops. While a way is read, this is the end of the way, so that a damaged one can't run on into the
   * next.
   */
  end: number;

  constructor(bytes: Uint8Array, pos = 0) {
    this.buf = bytes;
    this.pos = pos;
    this.end = bytes.length;
  }

  remaining(): number {
    return this.end - this.pos;
  }

  skip(n: number): void {
    this.pos += n;
  }

  /** The next `n` bytes, or fewer where the data ends. A view, not a copy. */
  bytes(n: number): Uint8Array {
    const from = Math.min(this.pos, this.end);
    this.pos += n;
    return this.buf.subarray(from, Math.min(this.pos, this.end));
  }

  u8(): number {
    // Not `pos >= end`: NaN must fail too.
    if (!(this.pos < this.end)) throw new RangeError(`The data ends at ${this.end}, before position ${this.pos}.`);
    return this.buf[this.pos++] as number;
  }

  s8(): number {
    return (this.u8() << 24) >> 24;
  }

  u16(): number {
    return this.u8() * 0x100 + this.u8();
  }

  s16(): number {
    return (this.u16() << 16) >> 16;
  }

  s32(): number {
    return (this.u16() << 16) | this.u16();
  }

  u32(): number {
    return this.s32() >>> 0;
  }

  f32(): number {
    FLOAT.setInt32(0, this.s32());
    return FLOAT.getFloat32(0);
  }

  s64(): number {
    return this.s32() * 2 ** 32 + this.u32();
  }

  u64(): number {
    return this.u32() * 2 ** 32 + this.u32();
  }

  u40(): number {
    return this.u8() * 2 ** 32 + this.u32();
  }

  /** Reads an unsigned number of variable length: seven bits in each byte, the lowest first. */
  vbeU(): number {
    let byte = this.u8();
    let value = byte & 0x7f;
    for (let unit = 0x80; byte > 0x7f; unit *= 0x80) {
      byte = this.u8();
      value += (byte & 0x7f) * unit;
    }
    return value;
  }

  /** Reads a signed number of variable length, whose last byte holds six bits and the sign. */
  vbeS(): number {
    let value = 0;
    let unit = 1;
    let byte = this.u8();
    for (; byte > 0x7f; byte = this.u8()) {
      value += (byte & 0x7f) * unit;
      unit *= 0x80;
    }
    value += (byte & 0x3f) * unit;
    return byte & 0x40 ? 0 - value : value;
  }

  utf8(): string {
    const length = this.vbeU();
    return (length <= SHORT_TEXT && this.shortText(length)) || TEXT.decode(this.bytes(length));
  }

  /** Reads short ASCII texts such as house numbers faster than a text decoder. Returns nothing for other texts. */
  private shortText(length: number): string | undefined {
    if (length > this.remaining()) return undefined;
    let text = '';
    for (let i = 0; i < length; i++) {
      const byte = this.buf[this.pos + i] as number;
      if (byte > 0x7f) return undefined;
      text += String.fromCharCode(byte);
    }
    this.pos += length;
    return text;
  }

  /** Reads a text that has one byte for each character. */
  ascii(n: number): string {
    return String.fromCharCode(...this.bytes(n));
  }
}
