/** One line of chips, whatever comes and goes in it, that scrolls out to the page's edges. */
export const chipStrip = {
  flex: "none",
  display: "flex",
  gap: 1,
  mx: -2,
  px: 2,
  py: 1,
  overflowX: "auto",
  "&::-webkit-scrollbar": { display: "none" },
  "& > *": { flex: "none" },
};
