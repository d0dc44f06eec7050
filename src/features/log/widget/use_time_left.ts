import { useEffect, useState } from "react";

/** Milliseconds until then, told once a second; never less than none. */
export function useTimeLeft(until: Date): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  return Math.max(0, until.getTime() - now);
}

/** Such as "9:05". */
export function minutesAndSeconds(milliseconds: number): string {
  const seconds = Math.trunc(milliseconds / 1000);
  return `${Math.trunc(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}
