/** The parts of an X.509 certificate that are needed to check its signature. */
interface CertificateParts {
  readonly signed: Uint8Array<ArrayBuffer>;
  readonly signature: Uint8Array<ArrayBuffer>;
}

/** Reads the two parts by position, so that the big certificate library isn't loaded at every start. */
export function readCertificate(pem: string): CertificateParts {
  const [certificate] = elements(bytesOfPem(pem));
  const [signed, , signature] = elements(certificate?.content);
  if (!signed || !signature) throw new Error("not a certificate");
  // The signature is a DER bit string, whose first byte only counts the unused bits.
  return { signed: signed.whole, signature: signature.content.slice(1) };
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

/** Splits the bytes into consecutive DER elements. */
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
