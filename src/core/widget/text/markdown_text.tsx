import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import Markdown, { type Components } from "react-markdown";
import { OutsideLink } from "./outside_link.tsx";

const isOpened = (uri: string | undefined): uri is string => /^(https?|mailto):/i.test(uri ?? "");

/** Nothing is fetched or run for a text from outside: its HTML is dropped, of a picture only the description stays. */
const components: Components = {
  h1: Heading,
  h2: Heading,
  h3: Heading,
  a: ({ href, children }) => (isOpened(href) ? <OutsideLink uri={href}>{children}</OutsideLink> : children),
  img: ({ alt }) => alt,
};

/** Heavy for the start of the app: load it with the view that needs it. */
export function MarkdownText({ children }: { children: string }) {
  return (
    <Box dir="auto" sx={{ display: "grid", gap: 1.5, whiteSpace: "normal", "& > *": { m: 0 } }}>
      <Markdown skipHtml components={components}>
        {children}
      </Markdown>
    </Box>
  );
}

function Heading({ children }: { children?: ReactNode }) {
  return (
    <Typography variant="titleMedium" component="h3" color="textPrimary">
      {children}
    </Typography>
  );
}
