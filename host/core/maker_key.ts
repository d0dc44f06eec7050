/** Stands in for the maker's key. Nobody has its other half: to look into a report, save the unencrypted copy. */
export const makerKey = `-----BEGIN PUBLIC KEY-----
MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAokkjhsctY+yEGdLYNXH6
vCpqYJWwUdTUryKbsp9MJA6IVqTz0Wyuh4gYz/bKoAa7g3OCS5R7qEUWr/oj9pKM
AWbeNq4YDMSQg6kIrBC9WJV+UJ06SFKMA8qtPOSTkElKjniM9WnSYgDuqRdbVzNa
kGx4mVZ4mkXfB5OtFNzUI7goIPpAVZm6aJXrEvIvptfe/Fz4IGqB33gNoaGDHb+o
0IczG7S8gyrUfVbwxIkOs3vVaqqmDQx6b9FiUe+lkFRT9DQOH3PHlcWSdMGZE4Jo
CFHrSJIPITlf56eFLoUZZW25civCpVaQ0zrDFuj059MRaYZgsw1PbKTB0cJNbb9l
hwIDAQAB
-----END PUBLIC KEY-----
`;
