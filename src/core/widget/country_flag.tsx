import Box from "@mui/material/Box";

const files = import.meta.glob<string>("../../../node_modules/flag-icons/flags/1x1/??.svg", {
  query: "?no-inline",
  import: "default",
  eager: true,
});

interface Props {
  /** Two letters, in any case; for an unknown one the place stays empty. */
  country: string;
  size?: number;
}

/** A country's flag as a square with soft corners. */
export function CountryFlag({ country, size = 32 }: Props) {
  const file = files[`../../../node_modules/flag-icons/flags/1x1/${country.toLowerCase()}.svg`];
  return (
    <Box
      component="span"
      aria-hidden
      sx={{
        flex: "none",
        width: size,
        height: size,
        borderRadius: 2,
        ...(file && { ...picture, backgroundImage: `url("${file}")` }),
      }}
    />
  );
}

/** The flag of a title such as "Austria (at)"; none where no country's code ends it. */
export function flagByTitle(title: string, size?: number) {
  const country = /\(([a-z]{2})\)$/i.exec(title)?.[1];
  return country && <CountryFlag country={country} size={size} />;
}

/** The hairline keeps a white flag apart from a white card. */
const picture = { backgroundSize: "cover", boxShadow: "inset 0 0 0 1px rgb(0 0 0 / 0.12)" };
