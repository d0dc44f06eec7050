/** What a certificate says and who vouches for it. */
interface CertificateParts {
  readonly signed: Uint8Array<ArrayBuffer>;
  readonly signature: Uint8Array<ArrayBuffer>;
  readonly notBefore: Date;
  readonly notAfter: Date;
}

/** Reads by position the few fields that are asked for; the library that writes certificates is a hundred times this. */
export function readCertificate(pem: string): CertificateParts {
  const [certificate] = elements(bytesOfPem(pem));
  const [signed, , signature] = elements(certificate?.content);
  const [, , , , validity] = elements(signed?.content);
  const [notBefore, notAfter] = elements(validity?.content).map(({ content }) => dateOf(content));
  if (!signed || !signature || !notBefore || !notAfter) throw new Error("not a certificate");
  return { signed: signed.whole, signature: signature.content.slice(1), notBefore, notAfter }; // bits after a count
}

export function bytesOfPem(pem: string): Uint8Array<ArrayBuffer> {
  const base64 = /^-----BEGIN ([A-Z ]+)-----([\s\S]+)-----END \1-----\s*$/.exec(pem)?.[2];
  if (!base64) throw new Error("not a PEM text");
  return Uint8Array.from(atob(base64), (char) => char.charCodeAt(0));
}

interface Element {
  readonly whole: Uint8Array<ArrayBuffer>;
  readonly content: Uint8Array<ArrayBuffer>;
}

/** The DER elements that lie one after another in the bytes. */
function elements(bytes: Uint8Array<ArrayBuffer> = new Uint8Array()): Element[] {
  const found: Element[] = [];
  for (let start = 0; start < bytes.length; ) {
    let content = start + 2;
    let length = bytes[start + 1] ?? 0;
    if (length > 0x80) {
      const end = content + (length & 0x7f);
      length = bytes.subarray(content, end).reduce((sum, byte) => sum * 256 + byte, 0);
      content = end;
    }
    const end = content + length;
    found.push({ whole: bytes.slice(start, end), content: bytes.slice(content, end) });
    start = end;
  }
  return found;
}

/** "YYMMDDhhmmssZ" up to 2049, with the century from then on. */
function dateOf(bytes: Uint8Array): Date {
  const digits = new TextDecoder().decode(bytes).padStart(15, "20");
  return new Date(digits.replace(/^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)Z$/, "$1-$2-$3T$4:$5:$6Z"));
}
