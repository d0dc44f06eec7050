const units = ["B", "KiB", "MiB", "GiB", "TiB", "PiB", "EiB", "ZiB", "YiB"];
const gibibyte = 2 ** 30;
const unlimited = 10 * 2 ** 40;

type Bytes = number | bigint | null | undefined;

/** Byte counts as a person reads them. */
export const ByteFormatter = {
  size(bytes: Bytes): string {
    let value = toNumber(bytes);
    let unit = 0;
    // Rounded first, so that 1,048,575 bytes are 1 MiB and not 1024 KiB.
    while (round(value) >= 1024 && unit < units.length - 1) {
      value /= 1024;
      unit++;
    }
    return `${round(value)} ${units[unit]}`;
  },

  speed(bytesPerSecond: Bytes): string {
    return `${ByteFormatter.size(bytesPerSecond)}/s`;
  },

  sizeGB(bytes: Bytes): string {
    return `${round(toNumber(bytes) / gibibyte)} GiB`;
  },

  sizeOf(used: Bytes, total: Bytes): string {
    return `${ByteFormatter.sizeGB(used)} / ${ByteFormatter.sizeGB(total)}`;
  },

  /** Providers write a huge total for a plan without a limit. */
  isInfinitSize(bytes: Bytes): boolean {
    return toNumber(bytes) > unlimited;
  },
};

function toNumber(bytes: Bytes): number {
  return Math.max(0, Number(bytes) || 0);
}

function round(value: number): number {
  return Math.round(value * 100) / 100;
}
