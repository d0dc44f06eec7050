import { toLocalIso } from "../utils/format/local_iso.ts";
import { type Level, shortName } from "./log_level.ts";

export interface LogRecord {
  readonly level: Level;
  readonly loggerName: string;
  readonly message: string;
  readonly time: Date;
  /** The error's text. */
  readonly error?: string | undefined;
  readonly stackTrace?: string | undefined;
}

/** The message and the place in the app's code that it comes from, if that is known. */
export function messageOf({ message, stackTrace }: LogRecord): string {
  const origin = stackTrace && findOrigin(stackTrace);
  return origin ? `${message}  <-  ${origin}` : message;
}

/** A record as one line. */
export function formatRecord(record: LogRecord): string {
  const time = toLocalIso(record.time).split("T")[1];
  const line = `${time} [${shortName(record.level).toUpperCase()}] [${record.loggerName}] ${messageOf(record)}`;
  const error = record.error?.replace(/\s*[\r\n]+\s*/g, " ").trim();
  return error && !record.message.includes(error) ? `${line}: ${error}` : line;
}

/** "connect (connection_repository.ts:40)"; none in the built app, whose minified frames tell nobody anything. */
function findOrigin(stackTrace: string): string | undefined {
  const foreign = /node_modules|node:/;
  const frame = stackTrace.split("\n").find((line) => line.includes("/") && !foreign.test(line)) ?? "";
  const member = /^ +at (?:async )?(.+?) \(/.exec(frame)?.[1] ?? "<anonymous>";
  const place = /^([^?:]+\.tsx?)(?:\?[^:]*)?:(\d+)/.exec(frame.slice(frame.lastIndexOf("/") + 1));
  return place ? `${member} (${place[1]}:${place[2]})` : undefined;
}
