import Box from "@mui/material/Box";
import iran from "../assets/flag_ir.svg";

interface Props {
  /** Two letters, in any case; for an unknown one the square stays empty. */
  country: string;
  size?: number;
  /** Of the corners; half the size makes a circle. */
  radius?: number;
}

/** A country's flag as a square with soft corners; Iran's is the one with the lion and the sun. */
export function CountryFlag({ country, size = 32, radius = 8 }: Props) {
  const code = country.toLowerCase();
  return (
    <Box
      component="span"
      aria-hidden
      sx={{
        flex: "none",
        width: size,
        height: size,
        borderRadius: `${radius}px`,
        background: `url("${code === "ir" ? iran : `/flags/${encodeURIComponent(code)}.svg`}") center / cover`,
        boxShadow: "inset 0 0 0 1px rgb(0 0 0 / 0.12)", // keeps a white flag apart from a white card
      }}
    />
  );
}

/** The flag of a title such as "Austria (at)"; none where no country's code ends it. */
export function flagByTitle(title: string, size?: number) {
  const country = /\(([a-z]{2})\)$/i.exec(title)?.[1];
  return country && <CountryFlag country={country} size={size} />;
}
