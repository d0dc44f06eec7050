import "reflect-metadata";
import { SubjectAlternativeNameExtension } from "@peculiar/x509";
import { makeIdentity } from "../../src/korvanecore/core_interface/make_client_identity.ts";

/** Both PEM. */
export interface ServerCertificate {
  readonly certificate: string;
  readonly key: string;
}

export const makeServerCertificate = (): Promise<ServerCertificate> =>
  makeIdentity("korvane core", [new SubjectAlternativeNameExtension([{ type: "ip", value: "127.0.0.1" }])]);
