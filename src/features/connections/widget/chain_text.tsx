import { Fragment } from "react";

/** Names of outbounds in the order of the traffic, which the arrows show in every language. */
export function ChainText({ names }: { names: readonly string[] }) {
  return (
    <span dir="ltr">
      {names.map((name, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a name may come twice
        <Fragment key={index}>
          {index > 0 && " → "}
          <bdi>{name}</bdi>
        </Fragment>
      ))}
    </span>
  );
}
