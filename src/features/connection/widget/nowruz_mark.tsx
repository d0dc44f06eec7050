import Box from "@mui/material/Box";

/** For the days of the Persian new year: a tulip that opens with the tunnel. */
export default function NowruzMark({ isOpen }: { isOpen: boolean }) {
  const spread = isOpen ? 42 : 12;
  return (
    <Box component="svg" viewBox="0 0 24 24" aria-hidden sx={{ fill: "currentColor", "& > path": opening }}>
      <path d="M11.2 13h1.6v9h-1.6zM12 22c-4.2 0-6.6-2-7.5-6 4.3 0 7 2 7.5 6zm0 0c4.2 0 6.6-2 7.5-6-4.3 0-7 2-7.5 6z" />
      <path d={petal} opacity="0.7" style={{ rotate: `${-spread}deg` }} />
      <path d={petal} opacity="0.7" style={{ rotate: `${spread}deg` }} />
      <path d={petal} />
    </Box>
  );
}

const petal = "M12 14.5c-2.7-1.7-3.7-3.9-3.7-6.2 0-2.2 1.5-4 3.7-5.8 2.2 1.8 3.7 3.6 3.7 5.8 0 2.3-1 4.5-3.7 6.2z";
const opening = { transformOrigin: "12px 14.5px", transition: "rotate 900ms cubic-bezier(0.34, 1.4, 0.64, 1)" };
