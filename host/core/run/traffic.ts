/** Bytes per second, from silence to a busy line: the app words each range in its own way. */
const speeds = [0n, 100n, 1024n, 65_536n, 1_048_576n, 2_621_440n];

/** The bytes that seem to pass through the tunnel. */
export class Traffic {
  #seconds = 0;
  uplink = 0n;
  downlink = 0n;
  uplinkTotal = 0n;
  downlinkTotal = 0n;

  passSecond(flows: boolean) {
    if (flows) this.#seconds += 1;
    this.downlink = (flows && speeds[this.#seconds % speeds.length]) || 0n;
    this.uplink = this.downlink / 8n;
    this.uplinkTotal += this.uplink;
    this.downlinkTotal += this.downlink;
  }
}
